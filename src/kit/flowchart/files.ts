import { svgElement as svg } from '../../shell/ui/dom.ts'
import type { Size } from './camera.ts'
import type { FlowDrawing } from './drawing.ts'

/** The drawing as an SVG file, with its marks. */
export function flowchartSvg({ el, background }: FlowDrawing, { width, height }: Size): string {
  const paper = svg('rect', { width, height, fill: background })
  const root = svg('svg', { width, height, viewBox: `0 0 ${width} ${height}` }, paper, el.cloneNode(true))
  return new XMLSerializer().serializeToString(root)
}

/** At twice its size, as far as 8000 pixels a side. Null when the browser cannot make it. */
export async function flowchartPng(drawing: FlowDrawing, size: Size): Promise<Blob | null> {
  const image = new Image()
  image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(flowchartSvg(drawing, size))}`
  const isLoaded = await image.decode().then(
    () => true,
    () => false,
  )
  if (!isLoaded) return null
  const scale = Math.min(2, 8000 / Math.max(size.width, size.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(size.width * scale)
  canvas.height = Math.ceil(size.height * scale)
  canvas.getContext('2d')!.drawImage(image, 0, 0, size.width * scale, size.height * scale)
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/png'))
}
