import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import type { RlcCircuit } from '../../../../domain/physics/electricity/rlc.ts'
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import type { Point } from '../painters/lines.ts'
import { setText } from '../readouts.ts'
import { createFlowDots } from './flow-dots.ts'
import {
  circuitFrame,
  drawAcSource,
  drawAmmeter,
  drawBattery,
  drawCapacitor,
  drawCoil,
  drawJunction,
  drawResistor,
  drawSwitch,
  drawWire,
  PAPER,
  type SwitchPosition,
  stroke,
  svgText,
} from './symbols.ts'

export interface SeriesLoopSpec {
  circuit: RlcCircuit
  /** A battery with its switch, or an alternating source with its lines of text. */
  source: { label: string; onFlip(): void } | { lines: readonly string[] }
  amperimetro: boolean
}

export interface LoopUpdate {
  /** A takes the battery into the loop, B bypasses it. */
  pos: SwitchPosition
  /** How far the dots move. */
  ds: number
  /** The current and the capacitor's charge, with their signs, as parts of the greatest. */
  frac: number
  carga: number
  /** What the ammeter shows. */
  lectura: string
}

/** A series RC, RL or RLC circuit in which the current is seen to flow. */
export function drawSeriesLoop({ circuit: { R, L, C, kind }, source, amperimetro }: SeriesLoopSpec) {
  const isDc = 'onFlip' in source
  const gap = isDc ? 6 : 18
  const dots = createFlowDots(isDc ? DC_PATHS : AC_PATHS, {
    ocultar: [
      [52, 128 - gap, 92, 130 + gap],
      ...(kind === 'rl' ? [] : [[404, 123, 444, 135] as const]),
      ...(amperimetro ? [[254, 186, 282, 214] as const] : []),
    ],
  })
  const toggle = isDc ? createToggle(source.onFlip) : null
  const ammeter = amperimetro ? drawAmmeter(268, 200) : null
  const signs = [117, 142].map((y) => svgText(450, y, '', { size: 15, weight: 800, color: 'var(--plot-4)' }))
  const head = s('path', { d: 'M8,0L-6,-6.5V6.5Z', style: stroke(PAPER, 1, 'var(--plot-1)') })
  const arrow = s(
    'g',
    { transform: `translate(${amperimetro ? 360 : 300} 200)` },
    head,
    svgText(0, 18, 'i', { weight: 700, color: 'var(--plot-1)' }),
  )
  const part = (name: string, value: number, unit: string) => ({
    name,
    value: formatEngineering(value, unit),
  })
  const svg = circuitFrame(
    470,
    250,
    `Circuito ${kind.toUpperCase()} en serie con fuente ${isDc ? 'continua y conmutador' : 'alterna'}`,
    isDc
      ? [
          drawWire(`M72 123V42H${A[0]}`),
          drawWire(`M${B}V200`),
          drawWire(`M${PIVOT}H188`),
          drawBattery(72, 129, source),
          svgText(114, 27, 'carga', HINT),
          svgText(124, 92, 'descarga', { ...HINT, anchor: 'start' }),
        ]
      : [
          drawWire('M72 111V58H188'),
          drawAcSource(72, 129),
          ...source.lines.map((line, at) => svgText(98, 121 + 16 * at, line, { size: 12, anchor: 'start' })),
        ],
    drawWire('M278 58H298'),
    drawWire('M392 58H424V100'),
    drawWire(`M424 158V200H72V${129 + gap}`),
    isDc && drawJunction(118, 200),
    drawResistor(188, 58, 278, 58, part('R', R, 'Ω')),
    kind === 'rc' ? drawWire('M298 58H392') : drawCoil(298, 58, 392, 58, part('L', L, 'H')),
    kind === 'rl'
      ? drawWire('M424 100V158')
      : [drawCapacitor(424, 100, 424, 158, { ...part('C', C, 'F'), side: 1 }), ...signs],
    dots.g,
    arrow,
    ammeter?.g ?? null,
    toggle?.g ?? null,
  )
  if (toggle) svg.setAttribute('role', 'group')

  let position: SwitchPosition = 'A'
  function actualiza({ pos, ds, frac, carga, lectura }: LoopUpdate) {
    if (toggle && pos !== position) {
      position = pos
      toggle.pon(pos)
      dots.usa(pos)
    }
    dots.avanza(ds)
    dots.intensidad(Math.abs(frac))
    for (const [at, sign] of signs.entries()) {
      setText(sign, carga >= 0 === (at === 0) ? '+' : '−')
      sign.style.opacity = Math.min(1, Math.abs(carga)).toFixed(2)
    }
    // A positive current goes clockwise: to the left along the lower wire.
    head.setAttribute('transform', `rotate(${frac >= 0 ? 180 : 0})`)
    arrow.style.opacity = Math.abs(frac) > 0.02 ? '1' : '0.2'
    ammeter?.lee(lectura)
  }
  return { svg, actualiza }
}

const HINT = { size: 12, color: 'var(--muted)' }
const PIVOT: Point = [160, 58]
const A: Point = [118, 42]
const B: Point = [118, 76]

const closed = (...start: Point[]): Point[] => [...start, [424, 58], [424, 200], start[0]!]
const DC_PATHS = { A: closed([72, 200], [72, 42], A, PIVOT), B: closed([118, 200], B, PIVOT) }
const AC_PATHS = { A: closed([72, 200], [72, 58]) }

function createToggle(onFlip: () => void) {
  const toggle = drawSwitch(PIVOT, A, B)
  Object.assign(toggle.g, { role: 'button', tabIndex: 0, ariaLabel: 'Conmutador: carga o descarga' })
  toggle.g.addEventListener('click', onFlip)
  toggle.g.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' && event.key !== ' ') return
    event.preventDefault()
    event.stopPropagation()
    onFlip()
  })
  return toggle
}
