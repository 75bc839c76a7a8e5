import { pointText, readPoint } from '../../../domain/geometry/read-numbers.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { goTo } from '../../../kit/frames/focus.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { onlyLatest } from '../../../kit/frames/only-latest.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgSegmented,
  tgSelect,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { noteAmountField } from '../../../shell/writing/field.ts'
import { boxAround, createFlagBoxes, createPlane, fieldRow, formPart } from '../parts.ts'
import type { TrigApi } from '../state.ts'
import { figureOf, TRIANGLE_EXAMPLES } from './figure.ts'
import { describeTriangle } from './report.ts'
import { drawTriangleScene } from './scene.ts'
import { ANGLES, LONGEST_SIDE, SIDES, type Vertex } from './solver.ts'

const MODES = optionsOf({ datos: 'Por datos', rect: 'Rectángulo', vertices: 'Por vértices' })
const UNITS = optionsOf({ deg: 'grados (o DMS)', rad: 'radianes' })
const PLACEHOLDERS = { deg: "40°30'", rad: 'pi/4' }

const NOTABLE = optionsOf({
  medians: 'medianas · G',
  altitudes: 'alturas · H',
  mediatrices: 'mediatrices · O',
  bisectors: 'bisectrices · I',
  euler: 'recta de Euler',
  nine: 'nueve puntos',
  circum: 'circunscrita',
  incircle: 'inscrita',
})

export function createTriangleTab(api: TrigApi): TgTab {
  const state = api.state.tri
  const form = formPart()
  const given = () => JSON.stringify([state.mode, state.unit, state.d, state.r])
  let result = figureOf(state)
  let solved = given()
  const sheet = createSheet(api, state, () => {
    // The solution that was chosen is one of the last triangle.
    if (given() !== solved) state.sol = 0
    solved = given()
    result = figureOf(state)
    state.sol = result.ok ? result.index : 0
    return describeTriangle(result, chooseSolution)
  })
  const plane = createPlane<Vertex>(api, {
    label: 'Triángulo a escala',
    style: state.style,
    bounds: () => (result.ok ? boxAround([result.points, result.other ?? {}].flatMap(Object.values)) : null),
    draw: (pen) => result.ok && drawTriangleScene(pen, result, state.show),
    hit: (px, py, vp) => (result.ok ? nearestNamedPoint(vp, result.points, px, py) : null),
    onDrag(vertex, x, y) {
      if (state.mode !== 'vertices' && result.ok) {
        Object.assign(state, { mode: 'vertices', pts: result.points })
        showForm()
      }
      const decimals = Math.max(2, Math.ceil(Math.log10(plane.vp.sx)))
      state.pts[vertex] = [Number(x.toFixed(decimals)), Number(y.toFixed(decimals))]
      sheet.change({}, false, true)
    },
    onDragEnd() {
      showForm()
      sheet.compute(false)
    },
  })
  plane.el.classList.add('tg-tall')
  const modes = unsaid(
    tgSegmented('Modo', MODES, state.mode, (mode) => {
      state.mode = mode
      showForm()
      sheet.change()
    }),
  )
  const notable = createFlagBoxes(state.show, NOTABLE, () => {
    api.persist()
    plane.redraw()
  })

  const tellUnit = () => api.ctx.bus.emit('app:angles', { unit: state.unit })
  function showForm() {
    modes.set(state.mode)
    tgFill(
      form,
      formOf(api, () => sheet.change()),
    )
  }
  function chooseSolution(sol: number) {
    sheet.change({ sol }, false)
    goTo(tab.answer.querySelector<HTMLElement>('.segmented [aria-pressed=true]')!)
  }

  showForm()
  const tab = sheet.tab({
    form: [modes, form],
    views: [plane],
    figure: [
      plane.el,
      notable.el,
      tgNote('Arrastra los vértices (pasa a «Por vértices»). Arrastra un eje para cambiar su escala.'),
    ],
    menu: () => [
      sheet.choices(
        'Ejemplos',
        TRIANGLE_EXAMPLES.map(([label, data]) => [
          label,
          { mode: 'datos', unit: 'deg', sol: 0, d: { a: '', b: '', c: '', A: '', B: '', C: '', ...data } },
        ]),
      ),
      sheet.options('Modo', MODES, (mode) => ({ mode })),
      { label: 'Mostrar todo lo notable', run: notable.tickAll },
      { label: 'Ajustar la vista', run: () => plane.fit() },
    ],
  })
  return {
    ...tab,
    render() {
      tellUnit()
      tab.render()
    },
  }
}

function formOf(api: TrigApi, compute: () => void) {
  const state = api.state.tri
  if (state.mode === 'vertices') {
    const fields = ANGLES.map((vertex) => vertexField(api, vertex, compute))
    return [fieldRow(fields), tgNote('Arrastra los vértices o escribe sus coordenadas.')]
  }
  const [datum, right] = [tgFieldsOf(api, state.d, compute), tgFieldsOf(api, state.r, compute)]
  const hint = { placeholder: PLACEHOLDERS[state.unit], onEdit: compute }
  const isRight = state.mode === 'rect'
  const angles = isRight
    ? [right('al', 'α (opuesto a a)', hint), right('be', 'β (opuesto a b)', hint)]
    : ANGLES.map((name) => datum(name, `ángulo ${name}`, hint))
  const sides = isRight
    ? [right('a', 'cateto a'), right('b', 'cateto b'), right('c', 'hipotenusa c')]
    : SIDES.map((name) => datum(name, `lado ${name}`))
  for (const side of sides) noteAmountField(side.querySelector('input')!)
  onlyLatest(isRight ? 2 : 3, ...sides, ...angles)
  const unit = tgSelect('Ángulos en', UNITS, state.unit, setUnit)
  function setUnit(unit: typeof state.unit) {
    state.unit = unit
    api.persist()
    api.ctx.bus.emit('app:angles', { unit })
    for (const field of angles) field.querySelector('input')!.placeholder = PLACEHOLDERS[unit]
    compute()
  }
  unsaid(unit)
  for (const angle of angles) saidAs(angle, { unit: () => (state.unit === 'deg' ? '°' : 'rad') })
  const note = isRight
    ? 'El ángulo recto está en C. Da exactamente dos datos (al menos un lado).'
    : 'Escribe exactamente tres datos (al menos un lado) y deja vacíos los demás. El lado a se opone al ángulo A.'
  return [fieldRow(sides), fieldRow(angles), unit, tgNote(note)]
}

function vertexField({ state: { tri }, ctx, persist }: TrigApi, vertex: Vertex, changed: () => void) {
  let written = pointText(tri.pts[vertex])
  const move = (text: string) => {
    // Enter on the rounded text that stands there moves nothing.
    if (text === written) return
    const point = readPoint(text)
    if (!point?.every((x) => Math.abs(x) <= LONGEST_SIDE)) {
      ctx.toast(`${vertex}: escribe dos coordenadas «x, y».`, 'error')
      return false
    }
    written = text
    tri.pts[vertex] = point
    persist()
    changed()
  }
  return tgTextField(`${vertex} =`, written, move, { holds: 'points', title: vertex })
}
