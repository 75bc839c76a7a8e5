/*
 * Converts an angle between units, reduces it to the first quadrant and lists the inverse
 * functions of a number. The two inputs share one state object and have an output each: an edit
 * reaches answerTo, which refreshes the output concerned, or both when a number can be read in two
 * ways. Each output first settles its text, then reads it as a number, and then shows either a
 * description or an error tied to its field. The chosen unit is also announced on the bus.
 */
import { formatDms, normalizeDegrees, referenceAngle } from '../../../domain/geometry/angles.ts'
import { DEG_TO_RAD, RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { valueText } from '../../../engines/text/write-number.ts'
import { guessTexts, isDoubtful, settleText } from '../../../engines/tree/number-marks.ts'
import { readDegrees, readNumber, unitWrittenIn } from '../../../engines/typed/numbers.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import {
  type TgTab,
  tgError,
  tgFieldsOf,
  tgFill,
  tgLatex,
  tgNote,
  tgSection,
  tgSelect,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  angleLatex,
  degreesText,
  equalToAngle,
  numberLatex,
  piLatex,
  radiansValueLatex,
  signBefore,
} from '../numbers.ts'
import { fieldRow, followsLastEdit, formula, formulaTable, output } from '../parts.ts'
import { type TrigApi, trigSchema } from '../state.ts'
import {
  type AngleUnit,
  angleConversionSteps,
  convertAngle,
  coterminalAngles,
  inverseRatios,
} from './conversion.ts'
import {
  exactTrigValues,
  inWords,
  quadrantText,
  ratioLabel,
  reduceToFirstQuadrant,
  TRIG_RATIO_NAMES,
} from './ratios.ts'

/**
 * The keys are the stored values of the unit. They match AngleUnit except for dms, which is turned
 * into deg before any conversion.
 */
const UNITS = {
  deg: 'grados',
  dms: 'grados-min-seg',
  rad: 'radianes',
  grad: 'gradianes',
  rev: 'revoluciones',
}

/**
 * The value is text as a user would type it, so the examples go through the same reading as typed
 * input.
 */
const EXAMPLES: [label: string, [value: string, unit: keyof typeof UNITS]][] = [
  ['210°', ['210', 'deg']],
  ['−765°', ['-765', 'deg']],
  ['5π/6 rad', ['5pi/6', 'rad']],
  [`30°15'20"`, [`30°15'20"`, 'dms']],
  ['150 grad', ['150', 'grad']],
  ['0.375 rev', ['0.375', 'rev']],
]

/**
 * These must agree with inverseRatios: its cotangent runs from 0° to 180°, not from −90° to 90°.
 */
const PRINCIPAL_RANGES = {
  sin: '[−90°, 90°]',
  cos: '[0°, 180°]',
  tan: '(−90°, 90°)',
  cot: '(0°, 180°)',
  sec: '[0°, 180°]∖{90°}',
  csc: '[−90°, 90°]∖{0°}',
}

export function createAnglesTab(api: TrigApi): TgTab {
  const { ctx, persist } = api
  const state = api.state.ang
  const [answer, inverses] = [output(), output()]
  const field = tgFieldsOf(api, state, answerTo)
  const angleField = field('value', 'Ángulo', {
    placeholder: "210, 3pi/4, 30°15'",
  })
  const inverseField = field('inv', 'Valor v')
  // The inverse functions don't depend on the unit, so only the angle is shown again.
  const unitSelect = tgSelect('Unidad', optionsOf(UNITS), state.unit, (unit) => {
    state.unit = unit
    persist()
    tellUnit()
    showAngle()
  })

  // 30° has its own.
  saidAs(unitSelect, { value: () => (unitWrittenIn(state.value) ? '' : undefined) })

  /** The switch of the status bar shows it too; it has no place for turns. */
  function tellUnit() {
    // Degrees with minutes and seconds are announced as plain degrees, and turns as null.
    const unit = state.unit === 'dms' ? 'deg' : state.unit
    ctx.bus.emit('app:angles', { unit: unit === 'rev' ? null : unit })
  }

  /** What was edited, and a number such as 1.234 in the other field, which goes by both. */
  function answerTo(key: string) {
    // Editing one field can change how the other is read, so a doubtful text is answered again
    // even when it was not the one edited.
    if (key === 'value' || isDoubtful(state.value)) showAngle()
    if (key === 'inv' || isDoubtful(state.inv)) showInverses()
  }

  /** A field by the numbers of both, and what to say of that. */
  function settled(key: 'value' | 'inv') {
    const { value, inv } = trigSchema.defaults().ang
    // Texts that still equal a default are left out: nobody typed them, so they say nothing of how
    // this user writes numbers.
    const own = [state.value, state.inv].filter((text) => text !== value && text !== inv)
    const { text, guesses } = settleText(state[key], own)
    return { text, notes: guessTexts(guesses).map(tgNote) }
  }

  function showAngle() {
    const { text, notes } = settled('value')
    // A unit written in the text wins over the menu, so 30° stays 30 degrees while radians are
    // selected.
    const written = unitWrittenIn(text)
    const unit = written ?? (state.unit === 'dms' ? 'deg' : state.unit)
    const degrees = readDegrees(text)
    // There are three cases. In degrees the reading is used directly. With another unit in the
    // text, the reading in degrees is turned back into radians; null and 0 pass through the &&
    // untouched. With no unit in the text, the bare number is taken in the unit of the menu: 150
    // with grad selected stays 150 and becomes 135° later.
    const value = unit === 'deg' ? degrees : written ? degrees && degrees * DEG_TO_RAD : readNumber(text)
    tgFill(
      answer,
      notes,
      value !== null && Number.isFinite(value * 400)
        ? describeAngle(ctx, value, unit)
        : tgError(`Escribe un ángulo numérico (se admite pi, √, fracciones y 30°15'20").`, angleField),
    )
  }

  // Zero is a valid number here, so the test is against null and not for truth.
  function showInverses() {
    const { text, notes } = settled('inv')
    const v = readNumber(text)
    tgFill(
      inverses,
      notes,
      v === null ? tgError('Escribe un número.', inverseField) : describeInverses(ctx, v),
    )
  }

  function compute() {
    showAngle()
    showInverses()
  }

  const section = tgSection('Funciones inversas (rango principal)', fieldRow(inverseField), inverses)
  const el = h('div', {}, fieldRow(angleField, unitSelect), answer, section)
  const askedAbout = followsLastEdit(el, answer, section, inverses)

  return {
    el,
    // A getter, so that the choice is made each time the answer is read and not once when the tab
    // is built.
    get answer() {
      return askedAbout()
    },
    // The unit is announced on showing the tab as well, not just when the menu changes.
    render() {
      tellUnit()
      compute()
    },
    compute,
    menu: () => [
      choicesMenu('Ejemplos', EXAMPLES, ([value, unit]) => {
        // The controls took their values from the state when they were created. Writing to the
        // state alone would leave the old text and unit standing, so the tab is built again.
        Object.assign(state, { value, unit })
        api.rebuildTab()
      }),
    ],
  }
}

/**
 * Builds the whole answer from the angle in degrees; the value as given serves just for the
 * conversion steps, which start from the user's unit.
 */
function describeAngle(ctx: TrigApi['ctx'], value: number, unit: AngleUnit) {
  const { deg, rad, grad, rev } = convertAngle(value, unit)
  const turned = normalizeDegrees(deg)
  // False for zero and empty where no multiple of π fits. With an exact form the row reads as that
  // form, ≈ and the decimal; without one, ≈ appears only if signBefore doesn't find the decimal to
  // be exact.
  const exactRadians = rad !== 0 && piLatex(rad, 360)
  // The rule still holds the letter θ, which gives way to the normalized angle in the table. For
  // −150° the rule θ − 180° is written as 210° − 180° = 30°.
  const { rule, latex } = reduceToFirstQuadrant(deg)
  // Null for an angle without simple exact values; a note then takes the place of the last table.
  const exact = exactTrigValues(deg)
  const coterminal = coterminalAngles(deg).map(
    ({ k, deg }) => `${k > 0 ? '+' : '−'}${Math.abs(k)}: ${degreesText(deg)}`,
  )
  return [
    tgTable(
      ['Unidad', 'Valor'],
      [
        ['Grados', `${valueText(deg, 8)}°`],
        ['DMS', formatDms(deg)],
        [
          'Radianes',
          tgLatex(
            ctx,
            `${exactRadians || ''} ${exactRadians || signBefore([rad], 8) !== '=' ? '\\approx' : ''} ${numberLatex(rad, 8)}`,
          ),
        ],
        ['Gradianes', `${valueText(grad, 8)} grad`],
        ['Revoluciones', `${valueText(rev, 8)} rev`],
      ],
    ),
    tgSection(
      'Pasos de la conversión',
      angleConversionSteps(value, unit).map((line) => formula(ctx, line)),
    ),
    tgSection(
      'Coterminales (θ + 360°·k)',
      tgNote(coterminal.join('   ·   ')),
      tgNote(`Normalizado en [0°, 360°): ${degreesText(turned, 6)} = ${formatDms(turned)}`),
    ),
    tgSection(
      'Reducción al primer cuadrante',
      formulaTable(ctx, [
        ['Cuadrante', `\\text{${quadrantText(deg)}}`],
        [
          'Ángulo de referencia',
          `${rule.replace('\\theta', angleLatex(turned, 6))} = ${angleLatex(referenceAngle(deg), 6)}`,
        ],
        ['sen', latex.sin],
        ['cos', latex.cos],
        ['tan', latex.tan],
      ]),
      tgNote('Signos por cuadrante: I todas +, II seno +, III tangente +, IV coseno +.'),
    ),
    exact
      ? tgSection(
          'Valores exactos',
          formulaTable(
            ctx,
            TRIG_RATIO_NAMES.map((name) => [ratioLabel(name), inWords(exact[name])]),
          ),
        )
      : tgNote('No es un ángulo notable: no hay valores exactos sencillos.'),
  ]
}

function describeInverses(ctx: TrigApi['ctx'], v: number) {
  const angles = inverseRatios(v)
  // NaN has two causes, told apart by the size of v. For v = 2 the inverse sine and cosine are
  // undefined, since |v| > 1; for v = 0.5 it is the inverse secant and cosecant, which work on 1/v
  // = 2.
  const written = (x: number) =>
    Number.isNaN(x)
      ? `\\text{no definido: }|v| ${Math.abs(v) > 1 ? '>' : '<'} 1`
      : `${radiansValueLatex(x)}\\ \\text{rad} ${equalToAngle(x * RAD_TO_DEG, 6)}`
  return formulaTable(
    ctx,
    TRIG_RATIO_NAMES.map((name) => [
      `arc${ratioLabel(name)} v ∈ ${PRINCIPAL_RANGES[name]}`,
      written(angles[name]),
    ]),
  )
}
