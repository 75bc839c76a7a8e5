import './style.css'
import { formAndFigure } from '../../../../kit/frames/answer.ts'
import { dressed } from '../../../../kit/frames/controls.ts'
import { tgError } from '../../../../kit/frames/tool-parts.ts'
import { ARROWS } from '../../../../kit/keys.ts'
import { makeTicks } from '../../../../kit/plot/ticks.ts'
import { toolIndex } from '../../../../kit/tool-list.ts'
import type { KeyEvent } from '../../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { defineTab } from '../../kit/lab.ts'
import { toScreen } from '../../kit/painters/lines.ts'
import { scrollToShow } from '../../kit/scrolling.ts'
import { createBackdrop } from './backdrop.ts'
import { createControls } from './controls.ts'
import { createEditor } from './editor.ts'
import { createChargeList } from './list.ts'
import { createPresetPanel } from './presets.ts'
import { createResults } from './results.ts'
import { drawCharges, radiusOf, sceneBounds } from './scene.ts'
import { FIELDS, type Item } from './settings.ts'

export default defineTab('electrostática › ley de Coulomb y superposición', FIELDS, (lab) => {
  const { settings } = lab
  let isDragging = false
  const results = createResults(lab)
  const refresh = () => results.show(isDragging)
  const editor = createEditor(lab, refresh, (message) => {
    refresh()
    scrollToShow(results.summary.appendChild(tgError(message)))
  })
  const backdrop = createBackdrop(settings, () => plane.redraw())
  lab.onDestroy(backdrop.destroy)

  const plane = lab.plane<Item>({
    label: 'Cargas puntuales, campo eléctrico y carga de prueba',
    style: settings.style,
    margin: 0.03,
    bounds: () => sceneBounds(settings),
    draw(ctx, vp, colors, { labels }) {
      // So many names would slow a drag down.
      const isCrowded = isDragging && settings.list.length > 12
      const sheet = { ctx, vp, colors, labels: labels && !isCrowded }
      backdrop.draw(sheet)
      drawCharges(sheet, settings, editor.selected())
    },
    hit: (px, py, vp) =>
      [...settings.list, settings.test].findLast((item) => {
        const [x, y] = toScreen(vp, [item.x, item.y])
        return Math.hypot(px - x, py - y) <= Math.max(17, radiusOf(item, settings) + 5)
      }),
    onDrag(item, x, y) {
      isDragging = true
      editor.edit(item, { x: snap(x), y: snap(y) })
    },
    onDragEnd(item) {
      isDragging = false
      editor.edit(item, {})
    },
    onClick(x, y) {
      if (settings.tool === 'move') editor.select()
      else editor.add(settings.tool === 'pos' ? 1 : -1, snap(x), snap(y))
    },
  })
  plane.el.classList.add('tg-tall')
  lab.watch(() => {
    plane.el.classList.toggle('ch-adding', settings.tool !== 'move')
    plane.redraw()
  })

  const gridStep = () => makeTicks(plane.vp.xmin, plane.vp.xmax, plane.vp.sx, { targetPx: 70 }).minorStep
  function snap(value: number, step = gridStep() / (settings.snap ? 1 : 100)) {
    return Number((Math.round(value / step) * step).toPrecision(12))
  }

  function handleKey(key: KeyEvent) {
    const item = editor.selected()
    if (!item || document.activeElement?.matches('input, select, textarea')) return false
    const move = ARROWS[key.action ?? '']
    if (key.action === 'del' && item !== settings.test) editor.remove(item)
    else if (move && document.activeElement === plane.canvas) {
      const step = gridStep()
      editor.edit(item, {
        x: snap(item.x + move.right * step, step),
        y: snap(item.y - move.down * step, step),
      })
    } else return false
    return true
  }

  const controls = createControls(lab, editor, plane.redraw)
  const list = createChargeList(lab, editor, refresh, plane.fit)
  const presets = createPresetPanel(lab, editor, () => {
    plane.fit()
    scrollToShow(plane.el)
  })
  refresh()
  return {
    content: formAndFigure({
      form: [
        h('.ph-controls.ph-choices', {}, controls.tools),
        toolIndex({ Cargas: list, Configuraciones: presets.el }),
        h('.ph-controls', {}, controls.options),
      ],
      figure: plane.el,
      details: [
        results.summary,
        dressed(list, 'form-below'),
        dressed(presets.el, 'own-answer'),
        results.details,
      ],
    }),
    compute: undefined,
    handleKey,
    menu: () => [
      {
        label: 'Herramienta',
        children: FIELDS.tool.options.map(([tool, label]) => ({
          label: label.slice(2),
          run: () => lab.assign({ tool }),
        })),
      },
      { label: 'Configuraciones', children: presets.menu },
      { label: `${settings.show.lines ? 'Ocultar' : 'Ver'} líneas de campo`, run: controls.toggleLines },
      ...(settings.list.some(({ id }) => id === settings.sel)
        ? [{ label: 'Borrar la carga elegida', run: () => editor.remove(editor.selected()) }]
        : []),
    ],
  }
})
