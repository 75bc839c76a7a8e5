import { buildAmortizationSchedule } from '../../../apps/finance/money/amortization.ts'
import { AMORT_HEADERS } from '../../../apps/finance/money/amortization-csv.ts'
import { decimal } from '../../../apps/finance/numbers/decimal.ts'
import { formatAmount } from '../../../apps/finance/numbers/format.ts'
import { LOAN_FIELDS } from '../../../apps/finance/tabs/loan.ts'
import { FIELDS, findGroups, MODES, PI_EXAMPLES } from '../../../apps/units/dimensional.ts'
import { ELEMENTS, type ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import { PHYSICAL_CONSTANTS } from '../../../domain/quantities/constants.ts'
import { UNIT_REGISTRY } from '../../../domain/quantities/units/registry.ts'
import { runAtOnce } from '../../../engines/slices.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { tinted, vtCard, vtChip } from '../../kit/cards.ts'
import { vtMatrix, vtTable } from '../../kit/figures/tables.ts'
import { vtIcon } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, RAYOS, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta } from '../../kit/pointing.ts'
import { chips } from '../../kit/screen/controls.ts'
import { vtBox, vtLine } from '../../kit/shapes.ts'
import { contador, vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawFields, drawOwnFields, drawPressButton } from '../stage/forms.ts'
import {
  ANSWER,
  CAPTION,
  drawCard,
  drawResultBoxes,
  drawWindow,
  FIGURE,
  MIDDLE,
  ROOM,
  VALUE,
} from '../stage/side-by-side.ts'

const [, PENDULUM] = PI_EXAMPLES[0]
const LAW = findGroups(PENDULUM, 'T')
const [PI_GROUP] = LAW.groups

/** What is written in the form, and what comes of it. */
const LOAN = { P: '10000000', n: '12', rate: '12', rateKind: 'nominal', m: '12', system: 'frances' } as const
const TERMS = { principal: decimal(LOAN.P), rate: decimal('0.01'), n: 12, system: LOAN.system, round: 2 }
const { rows: SCHEDULE, totals } = runAtOnce(buildAmortizationSchedule(TERMS))
const PAYMENT = SCHEDULE[0]!.payment

const ACID = [
  ['H', 2],
  ['S', 1],
  ['O', 4],
] as const
const MOLAR_MASS = '98.072 g/mol'
const CELL = 30

export default {
  ch: 'Unidades, finanzas y tabla periódica',
  icono: 'landmark',
  app: ['units', 'finance', 'periodic'],
  beats: [
    {
      t: `Unidades conoce ${UNIT_REGISTRY.size} unidades y ${PHYSICAL_CONSTANTS.length} constantes, y aplica el teorema Π de Buckingham.`,
      v: 'La aplicación Unidades conoce más de mil unidades y más de cien constantes, y aplica el teorema pi de Báquingam.',
    },
    {
      t: 'Dale las variables de un péndulo y hallará su grupo adimensional, Π₁ = T²·g/L: la masa no influye en el periodo.',
      v: 'Dale las variables de un péndulo y hallará su grupo adimensional: periodo al cuadrado por gravedad, entre longitud. La masa no influye.',
    },
    {
      t: 'En Finanzas, un préstamo de 10 000 000 al 12 % anual, un 1 % al mes, se paga en 12 cuotas de 888 487.89.',
      v: 'En Finanzas, un préstamo de diez millones al doce por ciento anual, un uno por ciento al mes, se paga en doce cuotas de algo más de ochocientos ochenta y ocho mil.',
    },
    {
      t: 'La tabla reparte cada cuota: el interés baja de 100 000.00 a 8 796.91, y la última cuota ajusta los centavos.',
      v: 'La tabla reparte cada cuota: el interés baja de cien mil a menos de nueve mil, y la última cuota ajusta los centavos.',
    },
    {
      t: 'La Tabla periódica también calcula: en «Química», la masa molar del H₂SO₄ es 98.072 g/mol.',
      v: 'La Tabla periódica también calcula: en Química, la masa molar del ácido sulfúrico es de unos noventa y ocho gramos por mol.',
    },
  ],

  draw(ctx, t) {
    const inChemistry = t.after(4, 0.55)
    layer(ctx, t.window(0, 1), () => drawHoldings(ctx, t))
    drawWindow(ctx, 'units', 'dim', t.window(1, 2), () => drawGroupsForm(ctx, t))
    drawWindow(ctx, 'finance', 'amort', t.window(2, 4), () => drawAmortizationScreen(ctx, t))
    drawWindow(ctx, 'periodic', inChemistry ? 'quimica' : 'tabla', t.window(4), () =>
      inChemistry ? drawMolarMassForm(ctx, t) : drawPeriodicTable(ctx),
    )
    drawCard(ctx, 'Las dimensiones de cada variable', t.window(1, 2), () => drawDimensions(ctx, t))
    drawCard(ctx, 'La cuota del sistema francés', t.window(2, 3), () => drawPayment(ctx, t))
    drawCard(ctx, 'Interés y abono a capital por periodo', t.window(3, 4), () => drawBars(ctx, t))
    drawCard(ctx, 'Masa molar', t.window(4), () => drawAcid(ctx, t))
  },
} satisfies Scene

function drawHoldings(ctx: Ctx, t: SceneTime) {
  const holdings = [
    { icon: 'ruler', count: UNIT_REGISTRY.size, name: 'unidades', note: 'con sus prefijos' },
    { icon: 'atom', count: PHYSICAL_CONSTANTS.length, name: 'constantes', note: 'CODATA 2022' },
    { name: 'de Buckingham', note: 'análisis dimensional' },
  ] as const
  for (const [i, holding] of holdings.entries()) {
    const come = t.cue(0, 0.04 + 0.24 * i, 0.1)
    const x = 260 + 380 * i
    layer(ctx, come, () => {
      ctx.translate(0, 16 * (1 - come))
      vtCard(ctx, x - 170, 190, 340, 330)
      if ('count' in holding) {
        vtIcon(ctx, holding.icon, x, 268, 64, RAYOS[3 + i]!)
        contador(ctx, 0, holding.count, t.cue(0, 0.07 + 0.24 * i, 0.2), x, 368, { ...FIGURE, size: 58 })
      } else {
        vtDrawTex(ctx, '\\Pi', x, 296, { size: 80, color: RAYOS[5], align: 'center' })
        vtText(ctx, 'Teorema Π', x, 368, { size: 42, w: 600, color: V.oro, align: 'center' })
      }
      vtText(ctx, holding.name, x, 428, { w: 600, align: 'center' })
      vtText(ctx, holding.note, x, 466, CAPTION)
    })
  }
}

function drawGroupsForm(ctx: Ctx, t: SceneTime) {
  drawFields(ctx, [
    ['Modo', MODES[1]![1], 0, 4, 300, 'list'],
    [FIELDS.piVars[0], t.typed(1, 0.02, 0.18, PENDULUM), 0, 68, 410],
    ['Dependiente', 'T', 426, 68, 112, 'list'],
  ])
  layer(ctx, t.cue(1, 0.27), () => {
    vtText(ctx, LAW.message, 0, 160, { size: 17, color: D.tinta })
    vtDrawTex(ctx, `\\Pi_1=${PI_GROUP!.latex}`, 0, 236, { size: 30, color: D.igual })
    vtText(ctx, LAW.relation, 0, 300, { ...VALUE, size: 19 })
  })
  drawPressButton(ctx, t, 'Calcular Π', 316, 16, [1, 0.24])
}

function drawDimensions(ctx: Ctx, t: SceneTime) {
  const struck = t.cue(1, 0.72, 0.1)
  layer(ctx, t.cue(1, 0.06), () => {
    const { celda } = vtMatrix(
      ctx,
      LAW.matrix.map((row) => row.map(String)),
      790,
      220,
    )
    for (const [j, name] of [...'TLgm'].entries())
      vtDrawTex(ctx, name, celda(0, j)[0], 206, {
        size: 26,
        color: j < 3 ? V.acento : V.malo,
        align: 'center',
      })
    for (const [i, name] of ['longitud', 'masa', 'tiempo'].entries())
      vtText(ctx, name, 776, celda(i, 0)[1], { ...CAPTION, align: 'right' })
    const [x, y] = celda(1, 3)
    vtBox(ctx, x - 22, y - 64, 44, 128, { ...tinted(V.malo), r: 8, a: struck })
    vtText(ctx, 'la masa no cuenta', x + 52, y, { size: 18, w: 600, color: V.malo, a: struck })
  })
  vtDrawTex(ctx, `\\Pi_1=${PI_GROUP!.latex}`, 810, 486, {
    size: 42,
    color: V.oro,
    align: 'center',
    a: t.cue(1, 0.38),
  })
  vtDrawTex(ctx, 'T=C\\sqrt{\\frac{L}{g}}', 1080, 486, { size: 42, align: 'center', a: t.cue(1, 0.58) })
}

function drawAmortizationScreen(ctx: Ctx, t: SceneTime) {
  layer(ctx, t.window(2, 3), () => {
    drawOwnFields(ctx, LOAN_FIELDS.slice(0, 6), { ...LOAN, P: t.typed(2, 0.06, 0.22, LOAN.P) })
    drawPressButton(ctx, t, 'Calcular (enter)', 0, 200, [2, 0.32])
  })
  layer(ctx, t.window(3), () => {
    const rows = SCHEDULE.map(({ k, payment, interest, principal, balance }) => [
      String(k),
      ...[payment, interest, principal].map((amount) => formatAmount(amount)),
      '',
      formatAmount(balance),
    ])
    rows.splice(5, 5, Array(6).fill('…'))
    vtTable(ctx, AMORT_HEADERS, rows, 0, 4, {
      size: 15,
      claro: true,
      anchos: [64, 98, 98, 98, 80, 100],
      filasVisibles: rows.length * t.linear(3, 0.04, 0.7),
      resalta: t.after(3, 0.7) ? rows.length - 1 : 0,
    })
  })
  layer(ctx, t.cue(2, 0.36), () =>
    drawResultBoxes(ctx, 270, [
      ['Cuota fija', formatAmount(PAYMENT), 264],
      ['Total intereses', formatAmount(totals.interest), 264],
    ]),
  )
}

function drawPayment(ctx: Ctx, t: SceneTime) {
  const look = { size: 34, align: 'center' } as const
  vtDrawTex(ctx, 'A=P\\,\\frac{i}{1-(1+i)^{-n}}', MIDDLE, 240, { ...look, a: t.cue(2, 0.06) })
  vtText(ctx, 'P = 10 000 000 · i = 1 % · n = 12', MIDDLE, 322, { ...CAPTION, a: t.cue(2, 0.24) })
  const values = '=10\\,000\\,000\\cdot\\frac{0.01}{1-1.01^{-12}}'
  vtDrawTex(ctx, values, MIDDLE, 420, { ...look, a: t.cue(2, 0.4) })
  vtText(ctx, `= ${formatAmount(PAYMENT)}`, MIDDLE, 520, { ...FIGURE, size: 42, a: t.cue(2, 0.56) })
}

function drawBars(ctx: Ctx, t: SceneTime) {
  const [top, base] = [268, 548]
  for (const [i, { interest }] of SCHEDULE.entries()) {
    const grown = t.cue(3, 0.04 + 0.055 * i, 0.06)
    const [x, h] = [690 + 44 * i, grown * (base - top)]
    const cut = h * interest.div(PAYMENT).toNumber()
    vtBox(ctx, x, base - h, 32, cut, { r: 2, fill: V.p2 })
    vtBox(ctx, x, base - h + cut, 32, h - cut, { r: 2, fill: V.p1 })
    vtText(ctx, i + 1, x + 16, base + 18, { ...CAPTION, size: 15 })
  }
  vtLine(ctx, 682, base, 1214, base, { color: V.mut, w: 2 })
  vtChip(ctx, 'abono', MIDDLE - 6, 204, { ...tinted(V.p1), size: 15, right: true })
  vtChip(ctx, 'interés', MIDDLE + 6, 204, { ...tinted(V.p2), size: 15 })
  etiqueta(ctx, formatAmount(SCHEDULE[0]!.interest), 750, 222, 706, top, t.cue(3, 0.12), V.p2, {
    center: true,
  })
  etiqueta(ctx, formatAmount(SCHEDULE.at(-1)!.interest), 1150, 222, 1190, top, t.cue(3, 0.7), V.p2, {
    center: true,
  })
}

/** The centre of an element's cell in the window's room. */
const cellOf = ({ grupo, periodo }: ElementRecord): Point => [CELL * ((grupo ?? 3) - 0.5), 44 * periodo - 14]

function drawPeriodicTable(ctx: Ctx) {
  for (const element of ELEMENTS) {
    const [x, y] = cellOf(element)
    const chosen = ACID.some(([symbol]) => symbol === element.simbolo)
    vtBox(ctx, x - 14, y - 21, 28, 42, { r: 3, fill: chosen ? D.acento : D.lcd2 })
    if (element.grupo)
      vtText(ctx, element.simbolo, x, y + 1, {
        size: 15,
        color: chosen ? D.tTinta : D.tinta2,
        align: 'center',
      })
  }
}

const elementOf = (symbol: string) => ELEMENTS.find(({ simbolo }) => simbolo === symbol)!

function drawMolarMassForm(ctx: Ctx, t: SceneTime) {
  chips(ctx, 0, 12, ['Masa molar', 'Balanceo', 'Estequiometría', 'Disoluciones', 'pH'], 0)
  drawFields(ctx, [['fórmula', t.typed(4, 0.56, 0.66, 'H2SO4'), 0, 52, ROOM, 'focus']])
  const rows = ACID.map(([symbol, n]) => {
    const { nombre, masa } = elementOf(symbol)
    return [`${symbol} · ${nombre.toLowerCase()}`, String(n), String(masa), String(n * masa)]
  })
  layer(ctx, t.cue(4, 0.68), () => {
    vtText(ctx, `M(H₂SO₄) = ${MOLAR_MASS}`, 0, 138, ANSWER)
    vtTable(ctx, ['elemento', 'átomos', 'masa atómica (u)', 'subtotal (g/mol)'], rows, 0, 178, {
      size: 16,
      claro: true,
      anchos: [160, 80, 150, 148],
    })
  })
}

/** Each element flies out of its cell of the table. */
function drawAcid(ctx: Ctx, t: SceneTime) {
  for (const [i, [symbol, n]] of ACID.entries()) {
    const element = elementOf(symbol)
    const way = t.cue(4, 0.08 + 0.1 * i, 0.2)
    const [fromX, fromY] = cellOf(element)
    const color = RAYOS[2 * i]!
    layer(ctx, 8 * way, () => {
      ctx.translate(
        vtLerp(72 + fromX, MIDDLE + 170 * (i - 1), way),
        vtLerp(234 + fromY, 252, way) - 60 * Math.sin(Math.PI * way),
      )
      ctx.scale(vtLerp(CELL / 124, 1, way), vtLerp(CELL / 124, 1, way))
      vtBox(ctx, -62, -62, 124, 124, { fill: V.panel2, stroke: color, lw: 2.5 })
      vtText(ctx, element.z, -52, -44, { size: 17, color: V.mut })
      vtText(ctx, symbol, 0, -2, { size: 52, w: 700, color, align: 'center' })
      vtText(ctx, element.masa, 0, 42, { ...FIGURE, size: 17, color: V.ink })
      vtText(ctx, `× ${n}`, 0, 86, { ...FIGURE, size: 22, a: 10 * way - 9 })
    })
  }
  vtDrawTex(ctx, '\\text{H}_2\\text{SO}_4', MIDDLE, 424, { size: 52, align: 'center', a: t.cue(4, 0.5) })
  vtText(ctx, '2·1.008 + 32.06 + 4·15.999', MIDDLE, 480, {
    ...FIGURE,
    size: 24,
    color: V.mut,
    a: t.cue(4, 0.6),
  })
  vtText(ctx, `= ${MOLAR_MASS}`, MIDDLE, 536, { ...FIGURE, a: t.cue(4, 0.7) })
}
