/*
 * Shows four simulators side by side, each a view in its own small window. A table gives each its
 * topic, its tab, the instant that lights its chip and the function that paints it; one loop
 * frames them alike and hands each view the room under the tabs. In the first beat the windows
 * rise one after another and the curve of the circuit is traced. In the second a finger moves the
 * slider of the lens, and rays and readings follow.
 */
import { formatFixed } from '../../apps/physics/kit/format.ts'
import { FIELDS } from '../../apps/physics/tabs/pend/settings.ts'
import { rlcCurrentAmplitude, rlcResonance } from '../../domain/physics/electricity/rlc.ts'
import { traceLensRays } from '../../domain/physics/waves/optics.ts'
import { app } from '../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect } from '../kit/canvas.ts'
import { tinted, vtChip } from '../kit/cards.ts'
import { vtAppWindow } from '../kit/device/window.ts'
import { drawSegment, vtGraph, vtGraphPoint, vtPlot } from '../kit/figures/graph.ts'
import { drawLensRays } from '../kit/figures/lens.ts'
import { drawInterferenceImage, drawPendulumPair } from '../kit/figures/physics.ts'
import { DEVICE_COLORS as D, RAYOS, VIDEO_COLORS as V } from '../kit/palette.ts'
import { vtTouch } from '../kit/pointing.ts'
import { vtSlider, vtTabRow } from '../kit/screen/controls.ts'
import { vtLine } from '../kit/shapes.ts'
import { vtNumber, vtText } from '../kit/text.ts'
import { type SceneTime, vtLerp, vtRamp } from '../kit/timing.ts'
import { drawChoice } from '../lessons/stage/forms.ts'
import type { Scene } from '../scene.ts'
import { drawLiveChip, reelTitle } from './title.ts'

/** Each with its tab in the app, and the instant of the first beat at which the voice names it. */
const SIMULATORS = [
  { topic: 'Péndulos', tab: 'pend', named: 0.47, view: doublePendulumView },
  { topic: 'Ondas', tab: 'ripple', named: 0.58, view: rippleTankView },
  { topic: 'Lentes', tab: 'opt', named: 0.67, view: thinLensView },
  { topic: 'Circuitos', tab: 'rlc', named: 0.77, view: rlcResonanceView },
]

export default {
  ch: 'Más de 20 simuladores de física',
  icono: 'rocket',
  app: 'physics',
  beats: [
    { t: 'Lleva un laboratorio de física en el bolsillo: péndulos, ondas, lentes y circuitos.' },
    { t: 'Mueve un deslizador y mira cómo responde el experimento, en vivo.', atLeast: 7 },
  ],

  draw(ctx, t) {
    reelTitle(ctx, t)
    drawLiveChip(ctx, 1220, 68, t.window(1), t.lt)
    for (const [i, { topic, tab, named, view }] of SIMULATORS.entries()) {
      // Windows are 281 wide with 12 between them, so the last ends at 939 + 281 = 1220, where the
      // live chip ends too.
      const left = 60 + 293 * i
      const [risen, lit] = [t.cue(0, 0.06 + 0.1 * i), t.cue(0, named, 0.06)]
      const a = vtRamp(t.p, 0.01, 0.05) * (0.45 + 0.55 * lit)
      vtChip(ctx, topic, left + 140, 132, {
        ...tinted(lit > 0.5 ? RAYOS[i]! : V.mut),
        size: 20,
        center: true,
        a,
      })
      vtAppWindow(ctx, [left, 162 + 30 * (1 - risen), 281, 432], {
        app: app('physics').nombre,
        a: risen,
        barra: 26,
        // The view goes first, so that the tabs and their rule lie over it.
        dibuja(ctx, [x, y, w, h]) {
          view(ctx, [x, y + 40, w, h - 40], t)
          vtTabRow(ctx, x + 4, y + 18, [app('physics').tabs[tab]!], 0, { size: 17 })
          vtLine(ctx, x, y + 40, x + w, y + 40, { color: D.linea })
        },
      })
    }
  },
} satisfies Scene

/** Faster than life, so that the twins part while the chapter lasts. */
function doublePendulumView(ctx: Ctx, [x, y, w, h]: Rect, { lt }: SceneTime) {
  drawChoice(ctx, x + 12, y + 26, FIELDS.mode, 'double')
  drawPendulumPair(ctx, x + w / 2, y + 0.54 * h, 0.22 * w, 1.6 * lt)
}

function rippleTankView(ctx: Ctx, rect: Rect, { lt }: SceneTime) {
  drawInterferenceImage(ctx, rect, lt)
}

const READOUT = { size: 19, w: 600, color: D.tinta }

/** In centimetres. */
const LENS = { f: 10, h: 4 }

function thinLensView(ctx: Ctx, [x, y, w, h]: Rect, t: SceneTime) {
  // In the slider's steps, so that the distances that are read out belong together.
  const p = Math.round(10 * vtLerp(25, 17, t.ramp(1, 0.12, 0.7))) / 10
  // The object moves from 25 to 17, beyond f = 10 all the way, so the image distance stays finite:
  // by the thin lens equation it goes from 16.67 to 24.29.
  const lens = traceLensRays({ ...LENS, p })
  drawLensRays(ctx, [x, y + 12, w, 200], lens)

  vtText(ctx, `d₀ = ${formatFixed(p, 1)} cm`, x + 14, y + h - 116, READOUT)
  vtText(ctx, `dᵢ = ${formatFixed(lens.gauss.q, 2)} cm`, x + 14, y + h - 88, {
    ...READOUT,
    color: D.curvas[1],
  })
  // The slider spans 10 to 30 cm: 25 puts the knob at 0.75 and 17 at 0.35. The position it returns
  // carries the finger, which taps at 0.08 of the beat, before the distance starts to change at
  // 0.12.
  const knob = vtSlider(ctx, x + 14, y + h - 52, w - 28, 'd₀ (cm)', (p - 10) / 20, '')
  vtTouch(ctx, ...knob, t.tap(1, 0.08), t.window(1) * (1 - t.cue(1, 0.85)))
}

/**
 * In ohms, henries and farads. The caption at the foot of the view repeats these values as plain
 * text, so both must change together.
 */
const CIRCUIT = { R: 20, L: 10e-3, C: 4e-6 }
const PEAK_VOLTS = 10

function rlcResonanceView(ctx: Ctx, [x, y, w, h]: Rect, t: SceneTime) {
  const current = (f: number) => rlcCurrentAmplitude(CIRCUIT, PEAK_VOLTS, f)
  // About 795.8 Hz and 2.5 for this circuit. The peak is 10 V / 20 Ω = 0.5 A, which fits under the
  // `ymax` of 0.62.
  const { f0, Q } = rlcResonance(CIRCUIT)!
  const color = D.curvas[1]
  const view = { xmin: -520, xmax: 2400, ymin: -0.07, ymax: 0.62, targetPx: 60, ejeX: 'f', ejeY: 'I₀' }
  // The 112 units taken from the height leave room below for the three lines of readings.
  const graph = vtGraph(ctx, [x + 6, y + 8, w - 12, h - 112], view)
  // Traced from 1 Hz, not from `xmin`: at 0 the reactance of the capacitor would divide by zero.
  vtPlot(ctx, graph, current, t.ramp(0, 0.4, 0.75), { desde: 1, color, w: 3.5 })
  layer(ctx, t.ramp(0, 0.7, 0.8), () => {
    const peak: Point = [f0, current(f0)]
    drawSegment(ctx, graph, peak, [f0, 0], 1, { color: D.tinta2, w: 1.5, dash: [5, 4] })
    vtGraphPoint(ctx, graph, ...peak, { color })
    vtText(ctx, `f₀ = ${vtNumber(f0, 1)} Hz`, x + 14, y + h - 80, READOUT)
    vtText(ctx, `Q = ${vtNumber(Q, 1)}`, x + 14, y + h - 52, { ...READOUT, color })
    vtText(ctx, 'R = 20 Ω · L = 10 mH · C = 4 µF', x + 14, y + h - 24, { size: 15, color: D.tinta2 })
  })
}
