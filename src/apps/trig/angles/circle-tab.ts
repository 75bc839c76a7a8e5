/*
 * Keeps one angle in step between a text field, a slider, a draggable point on the unit circle and
 * a menu of notable angles. Every change of the angle goes through setAngle, which updates both
 * controls and hands the value in degrees to the sheet; the drawing and the tables of details are
 * made from that state. The choice of visible ratios bypasses this path, since it alters the
 * drawing and not the angle.
 */
import { formatDms, normalizeDegrees, referenceAngle } from '../../../domain/geometry/angles.ts'
import { DEG_TO_RAD, RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { valueText } from '../../../engines/text/write-number.ts'
import { settleParts } from '../../../engines/tree/one-writer.ts'
import { readDegrees, readNumber } from '../../../engines/typed/numbers.ts'
import type { Typesetter } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgCheckbox,
  tgLatex,
  tgNote,
  tgSection,
  tgSlider,
  tgTable,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { degreesText, numberText, piLatex, valueLatex } from '../numbers.ts'
import { createFlagBoxes, createPlane, formula } from '../parts.ts'
import type { TrigApi } from '../state.ts'
import { drawUnitCircle } from './circle-scene.ts'
import {
  exactTrigValues,
  inWords,
  quadrantText,
  ratioLabel,
  TRIG_RATIO_NAMES,
  trigRatioValues,
} from './ratios.ts'

/**
 * Multiples of 30° and 45° within one turn, for the menu; exactTrigValues knows more angles than
 * these.
 */
const NOTABLE_ANGLES = [0, 30, 45, 60, 90, 120, 135, 150, 180, 210, 225, 240, 270, 300, 315, 330]

const DEFINITIONS = [
  '\\sin\\theta = y',
  '\\cos\\theta = x',
  '\\tan\\theta = \\frac{y}{x}',
  '\\cot\\theta = \\frac{x}{y}',
  '\\sec\\theta = \\frac{1}{x}',
  '\\csc\\theta = \\frac{1}{y}',
]

export function createUnitCircleTab(api: TrigApi): TgTab {
  const { ctx, persist } = api
  const state = api.state.circ
  const sheet = createSheet(api, state, () => ({ details: (ctx) => describeAngle(ctx, state.deg) }))

  // The text now standing in the field. It can be rounded, so it may say less than state.deg does.
  let written = numberText(state.deg)
  const field = tgTextField('θ (grados, DMS o «rad: pi/3»)', written, (text) => {
    // Enter on the rounded text that stands there is no new angle.
    if (text === written) return
    // Text that can't be read returns false before anything is set, so the last good angle
    // remains.
    const degrees = readAngle(text)
    if (degrees === null) {
      ctx.toast('Escribe un ángulo, p. ej. 135 o rad: 3pi/4.', 'error')
      return false
    }
    // Passes the text along so that the field keeps what was typed, such as rad: pi/3, and not 60.
    setAngle(degrees, text)
    for (const note of settleParts(text).notes) ctx.toast(note)
  })
  const slider = tgSlider(
    'θ',
    normalizeDegrees(state.deg),
    0,
    360,
    1,
    (degrees) => setAngle(degrees),
    (value) => degreesText(value, 1),
  )
  const plane = createPlane(api, {
    label: 'Círculo unitario',
    style: state.style,
    bounds: () => [-1, 1, -1, 1],
    // Reads the state at each drawing, so a redraw is enough to show a new angle or choice.
    draw: (pen) => drawUnitCircle(pen, state.deg, state.show),
    // P is worked out again from the current angle, so the place that can be grabbed moves with
    // the drawing.
    hit(px, py, vp) {
      const { cos, sin } = trigRatioValues(state.deg)
      return nearestNamedPoint(vp, { P: [cos, sin] }, px, py, 18)
    },
    onDrag(_, x, y) {
      // Only the direction of the pointer counts, so the point stays on the circle however far
      // away the pointer is.
      const degrees = normalizeDegrees(Math.atan2(y, x) * RAD_TO_DEG)
      // Rounds to 15° when snapping and to a tenth of a degree otherwise. The remainder catches
      // what rounds up to a whole turn: 359.97 gives 360 and then 0.
      const rounded = (state.snap ? Math.round(degrees / 15) * 15 : Math.round(degrees * 10) / 10) % 360
      // Moves within one rounding step change nothing and are skipped. The last argument marks a
      // drag still under way; onDragEnd computes once more when it is over.
      if (rounded !== state.deg) setAngle(rounded, numberText(rounded), true)
    },
    onDragEnd: () => sheet.compute(false),
  })
  plane.el.classList.add('tg-tall')

  const ratios = createFlagBoxes(
    state.show,
    TRIG_RATIO_NAMES.map((name) => [name, ratioLabel(name)]),
    () => {
      // The angle is the same, so a redraw suffices and the sheet is not computed.
      persist()
      plane.redraw()
    },
  )
  ratios.el.append(
    tgCheckbox('saltar a notables (15°)', state.snap, (snap) => {
      // Takes effect on the next drag; the present angle is not rounded.
      state.snap = snap
      persist()
    }),
  )

  // Sets the angle as given, without normalizing it: −30 stays −30 in the state and the field,
  // while the slider shows 330.
  function setAngle(deg: number, text = numberText(deg), isMoving = false) {
    // Recorded together with the field, so that confirming the same text later is recognised as no
    // change.
    written = text
    field.set(written)
    // 360 is kept apart because normalizing makes it 0, which would throw the slider from its
    // right end to its left.
    slider.set(deg === 360 ? 360 : normalizeDegrees(deg))
    sheet.change({ deg }, false, isMoving)
  }

  return {
    ...sheet.tab({
      form: [field, slider],
      views: [plane],
      figure: [plane.el, ratios.el],
      more: [
        tgSection(
          'Definiciones en el círculo',
          formula(ctx, DEFINITIONS.map((each) => `{${each}}`).join(',\\quad\\allowbreak ')),
        ),
        tgSection('Tabla de notables', notableTable(ctx)),
      ],
      menu: () => [
        optionsMenu(
          'Ángulos notables',
          NOTABLE_ANGLES.map((degrees) => [degrees, `${degrees}°`]),
          (degrees) => setAngle(degrees),
        ),
        { label: 'Mostrar las seis razones', run: ratios.tickAll },
        { label: 'Ajustar la vista', run: () => plane.fit() },
      ],
    }),
    answer: plane.el,
  }
}

function readAngle(text: string): number | null {
  // The prefix rad: is matched in either case and with spaces before the colon. Without it, the
  // whole text is read as degrees.
  const radians = /^rad\s*:(.*)/i.exec(text)?.[1]
  if (radians === undefined) return readDegrees(text)
  // A failed reading becomes NaN, so one test turns both that and an overflow into null. For rad:
  // pi/3 the result is 60, up to rounding.
  const degrees = (readNumber(radians) ?? Number.NaN) * RAD_TO_DEG
  return Number.isFinite(degrees) ? degrees : null
}

/**
 * Shows the angle as it stands next to its normalized form, and each ratio with its exact and its
 * decimal value. Exact values are missing for most angles, and a dash then fills their column.
 */
function describeAngle(ctx: Typesetter, degrees: number) {
  const radians = degrees * DEG_TO_RAD
  const values = trigRatioValues(degrees)
  const exact = exactTrigValues(degrees)
  return [
    tgTable(
      ['Medida', 'Valor'],
      [
        ['Grados', `${degreesText(degrees)}  (normalizado ${degreesText(normalizeDegrees(degrees))})`],
        ['DMS', formatDms(degrees)],
        ['Radianes', tgLatex(ctx, piLatex(radians, 36) ?? valueLatex(radians, 6))],
        ['Cuadrante', quadrantText(degrees)],
        ['Ángulo de referencia', degreesText(referenceAngle(degrees))],
      ],
    ),
    tgTable(
      ['Razón', 'Exacto', 'Decimal', 'Signo'],
      TRIG_RATIO_NAMES.map((name, index) => {
        // The sign picks a character by position: −1 takes the first, 0 the second and 1 the
        // third. A value that isn't finite has no sign and leaves that cell empty.
        const value = values[name]
        return [
          h('b', { style: `color: var(--plot-${index + 1})` }, `${ratioLabel(name)} θ`),
          exact ? tgLatex(ctx, inWords(exact[name])) : '—',
          ...(Number.isFinite(value)
            ? [valueText(value, 6), '−0+'[Math.sign(value) + 1]]
            : ['no definida', '']),
        ]
      }),
    ),
    tgNote(
      exact
        ? 'Ángulo notable: valores exactos por reducción al primer cuadrante.'
        : 'No es un ángulo notable (múltiplo de 15° o de 18°): solo valor decimal.',
    ),
  ]
}

function notableTable(ctx: TrigApi['ctx']) {
  const rows = [0, 30, 45, 60, 90].map((degrees) => {
    // The assertion holds because these five angles all have exact values; another angle may be
    // added only if exactTrigValues knows it.
    const { sin, cos, tan } = exactTrigValues(degrees)!
    return [`${degrees}°`, ...[sin, cos, tan].map((latex) => tgLatex(ctx, latex))]
  })
  return tgTable(['θ', 'sen', 'cos', 'tan'], rows)
}
