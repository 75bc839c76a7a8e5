/*
 * Saves the graph as PNG, SVG or LaTeX from one and the same kind of scene. Each export first
 * finishes the fine geometry, then takes the current scene without its trace. The two images share
 * one drawing routine, which differs only in the context it paints on, while the LaTeX text is
 * built from the scene directly.
 */
import { downloadBlob, downloadText } from '../../../kit/download.ts'
import { paintWithLabels } from '../../../kit/plot/labels/painting.ts'
import { readThemeColors } from '../../../kit/plot/theme-colors.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Graph2dController } from '../control/controller.ts'
import { drawGraphFrame, type GraphScene } from './frame.ts'
import { SvgCanvasContext } from './svg-context.ts'
import { buildTikz } from './tikz.ts'

/** Saves the view as it is on the screen, with fine geometry and without the cursor. */
export function createGraphExporter(
  graph: Graph2dController,
  currentScene: () => GraphScene,
  toast: AppContext['toast'],
) {
  const { vp } = graph

  async function fineScene(): Promise<GraphScene> {
    // The pause between the steps lets the page handle input and repaint while a slow curve is
    // worked out.
    while (!graph.advanceGeometry(false)) await new Promise((resume) => setTimeout(resume))
    return { ...currentScene(), trace: undefined }
  }

  function draw(ctx: CanvasRenderingContext2D, scene: GraphScene) {
    const colors = readThemeColors()
    ctx.fillStyle = colors.bg
    ctx.fillRect(0, 0, vp.width, vp.height)
    paintWithLabels(ctx, colors, vp, () => drawGraphFrame(ctx, vp, scene, colors))
  }

  return {
    async exportPNG() {
      const scene = await fineScene()
      const canvas = h('canvas', { width: Math.round(2 * vp.width), height: Math.round(2 * vp.height) })
      const ctx = canvas.getContext('2d')!
      // Drawing code keeps counting in view pixels: a view of 800 × 600 fills a canvas of 1600 ×
      // 1200.
      ctx.scale(2, 2)
      draw(ctx, scene)
      canvas.toBlob((image) => {
        if (!image) return toast('No se pudo crear la imagen.', 'error')
        downloadBlob(image, 'grafica.png')
        toast('Imagen PNG descargada.', 'ok')
      })
    },

    async exportSVG() {
      const scene = await fineScene()
      const svg = new SvgCanvasContext(vp.width, vp.height)
      // The cast switches off type checking, so each canvas member that the painters use must
      // exist in `SvgCanvasContext`.
      draw(svg as unknown as CanvasRenderingContext2D, scene)
      downloadText(svg.toSVG(), 'grafica.svg')
      toast('Imagen SVG descargada.', 'ok')
    },

    async exportTikZ() {
      const text = buildTikz(await fineScene(), vp)
      downloadText(text, 'grafica.tex')
      // The file is saved before copying is tried, and a failed copy only shortens the message.
      toast(`Código LaTeX (pgfplots) descargado${(await copyToClipboard(text)) ? ' y copiado' : ''}.`, 'ok')
    },
  }
}
