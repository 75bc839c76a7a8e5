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
  /** For a room that is low and wide. */
  isFlat?: boolean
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

/** Calls `redraw` whenever the room of a loop's figure begins or ceases to be a flat one, which `isFlat` tells. */
export function watchRoom(figure: HTMLElement, redraw: () => void) {
  let isFlat = false
  const observer = new ResizeObserver(() => {
    const svg = figure.querySelector('svg')
    if (!svg || !figure.clientWidth) return
    const now = Number.parseFloat(getComputedStyle(svg).maxBlockSize) < 0.4 * figure.clientWidth
    if (now === isFlat) return
    isFlat = now
    redraw()
  })
  observer.observe(figure)
  return { isFlat: () => isFlat, destroy: () => observer.disconnect() }
}

/** A series RC, RL or RLC circuit in which the current is seen to flow. */
export function drawSeriesLoop({ circuit, source, amperimetro, isFlat = false }: SeriesLoopSpec) {
  const { R, L, C, kind } = circuit
  const isDc = 'onFlip' in source
  const { top, middle, bottom, height } = isFlat ? FLAT : TALL
  const pivot: Point = [160, top]
  const [A, B]: [Point, Point] = [
    [118, top - 16],
    [118, top + 18],
  ]
  const closed = (...start: Point[]): Point[] => [...start, [424, top], [424, bottom], start[0]!]
  const paths: Record<string, Point[]> = isDc
    ? { A: closed([72, bottom], [72, A[1]], A, pivot), B: closed([118, bottom], B, pivot) }
    : { A: closed([72, bottom], [72, top]) }
  const gap = isDc ? 6 : 18
  const dots = createFlowDots(paths, {
    ocultar: [
      [52, middle - 1 - gap, 92, middle + 1 + gap],
      ...(kind === 'rl' ? [] : [[404, middle - 6, 444, middle + 6] as const]),
      ...(amperimetro ? [[254, bottom - 14, 282, bottom + 14] as const] : []),
    ],
  })
  const toggle = isDc ? createToggle(pivot, A, B, source.onFlip) : null
  const ammeter = amperimetro ? drawAmmeter(268, bottom, isFlat ? -1 : 1) : null
  const signs = [middle - 12, middle + 13].map((y) =>
    svgText(450, y, '', { size: 15, weight: 800, color: 'var(--plot-4)' }),
  )
  const head = s('path', { d: 'M8,0L-6,-6.5V6.5Z', style: stroke(PAPER, 1, 'var(--plot-1)') })
  const arrow = s(
    'g',
    { transform: `translate(${amperimetro ? 360 : 300} ${bottom})` },
    head,
    isFlat ? null : svgText(0, 18, 'i', { weight: 700, color: 'var(--plot-1)' }),
  )
  const part = (name: string, value: number, unit: string) => ({
    name,
    value: formatEngineering(value, unit),
  })
  const svg = circuitFrame(
    470,
    height,
    `Circuito ${kind.toUpperCase()} en serie con fuente ${isDc ? 'continua y conmutador' : 'alterna'}`,
    isDc
      ? [
          drawWire(`M72 ${middle - 6}V${A[1]}H${A[0]}`),
          drawWire(`M${B}V${bottom}`),
          drawWire(`M${pivot}H188`),
          drawBattery(72, middle, source),
          svgText(114, top - 31, 'carga', HINT),
          svgText(124, top + 34, 'descarga', { ...HINT, anchor: 'start' }),
        ]
      : [
          drawWire(`M72 ${middle - 18}V${top}H188`),
          drawAcSource(72, middle),
          ...source.lines.map((line, at) =>
            svgText(98, middle - 8 + 16 * at, line, { size: 12, anchor: 'start' }),
          ),
        ],
    drawWire(`M278 ${top}H298`),
    drawWire(`M392 ${top}H424V${middle - 29}`),
    drawWire(`M424 ${middle + 29}V${bottom}H72V${middle + gap}`),
    isDc && drawJunction(118, bottom),
    drawResistor(188, top, 278, top, part('R', R, 'Ω')),
    kind === 'rc' ? drawWire(`M298 ${top}H392`) : drawCoil(298, top, 392, top, part('L', L, 'H')),
    kind === 'rl'
      ? drawWire(`M424 ${middle - 29}V${middle + 29}`)
      : [drawCapacitor(424, middle - 29, 424, middle + 29, { ...part('C', C, 'F'), side: 1 }), ...signs],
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
/** Where the wires run, and the middle of what stands on the upright ones. */
const TALL = { top: 58, middle: 129, bottom: 200, height: 250 }
const FLAT = { top: 48, middle: 80, bottom: 112, height: 130 }

function createToggle(pivot: Point, A: Point, B: Point, onFlip: () => void) {
  const toggle = drawSwitch(pivot, A, B)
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
