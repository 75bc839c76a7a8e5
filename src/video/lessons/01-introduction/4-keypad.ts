/*
 * Draws a scene about the shift and alpha keys, with a small handheld at the left and enlarged
 * copies of its screen and keys at the right. PRESSES says which key goes down when, and ARMED
 * says how long a modifier stays on; the two tables are separate and have to agree. Each frame,
 * `draw` derives the pressed key, the modifier levels and the screen content from them and gives
 * the same values to the small and the large views. The last beat replaces the function keys with
 * the navigation keys and takes its content from navigation.ts.
 */
import type { KeyDef } from '../../../shell/keys/model.ts'
import { FUNCTION_KEYS } from '../../../shell/keys/tables.ts'
import { type Ctx, layer, type Rect, vtScaledView } from '../../kit/canvas.ts'
import { tinted, vtChip } from '../../kit/cards.ts'
import { vtDevice } from '../../kit/device/handheld.ts'
import { vtDpad, vtKey } from '../../kit/device/keys.ts'
import {
  type KeyPress,
  type TypedSession,
  typedLine,
  vtKeyDef,
  vtKeySchedule,
} from '../../kit/device/presses.ts'
import { vtAppWindow } from '../../kit/device/window.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight, vtPulseFrame } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { vtInputLine } from '../../kit/screen/history.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtRamp, vtSpan } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawNavigation, drawRisingPanel, NAVIGATION_KEYS, navigationTitle } from './navigation.ts'

/**
 * Its span, 0.06 to 0.86 of beat 1, has the same ends as the times given for these keys in
 * PRESSES. Change both together.
 */
const ARCSINE = typedLine(
  'shift sin 1 right enter',
  [1, 0.06, 0.86],
  '\\arcsin\\left(1\\right)',
  '\\frac{\\pi}{2}',
)

export const typed: TypedSession = { app: 'calculator', lines: [ARCSINE] }

/** By beat, the keys that are pressed and when. */
const PRESSES: [keys: string, at: number[]][] = [
  ['', []],
  [ARCSINE.keys, [0.06, 0.56, 0.7, 0.78, 0.86]],
  ['alpha ddx alpha alpha int lim frac alpha', [0.04, 0.22, 0.38, 0.41, 0.54, 0.62, 0.7, 0.86]],
  ['shift shift alpha alpha', [0.3, 0.56, 0.64, 0.92]],
  NAVIGATION_KEYS,
]

type Modifier = 'shift' | 'alpha'

/** While each modifier is armed. */
const ARMED: Record<Modifier, [beat: number, from: number, to: number][]> = {
  shift: [
    [1, 0.08, 0.6],
    [3, 0.32, 0.56],
  ],
  alpha: [
    [2, 0.06, 0.26],
    [2, 0.4, 0.86],
    [3, 0.66, 0.92],
  ],
}

export default {
  ch: 'El teclado',
  icono: 'keyboard',
  beats: [
    {
      t: 'Muchas teclas tienen tres usos: el suyo, el de shift, en amarillo, y la letra de alpha, en verde.',
      v: 'Muchas teclas tienen tres usos: el suyo, el de shift, en amarillo, y la letra de alfa, en verde.',
    },
    {
      t: 'Pulsa shift y cada tecla muestra lo que va a escribir: «sin» pasa a ser «sin⁻¹», el arcoseno.',
      v: 'Pulsa shift y cada tecla muestra lo que va a escribir: el seno pasa a ser el arcoseno.',
      atLeast: 9,
    },
    {
      t: 'Un toque en shift o alpha vale para una sola tecla. Con dos toques rápidos queda fijo, hasta que lo pulses otra vez.',
      v: 'Un toque en shift o alfa vale para una sola tecla. Con dos toques rápidos queda fijo, hasta que lo pulses otra vez.',
      atLeast: 10,
    },
    {
      t: 'La barra de estado te dice cuál está activo: ⇧ es shift, y α es alpha.',
      v: 'La barra de estado te dice cuál está activo: la flecha es shift, y la letra griega es alfa.',
    },
    {
      t: 'La cruceta elige y OK abre. Con esc cierras lo último que se abrió, y con tab pasas al campo o a la pestaña siguiente.',
      v: 'La cruceta elige y su tecla central abre. Con escape cierras lo último que se abrió, y con el tabulador pasas al campo o a la pestaña siguiente.',
      atLeast: 13,
    },
  ],

  draw(ctx, t) {
    // Joins keys and times by position, so each string needs as many names as its list has times:
    // a surplus name would be dropped silently, and a surplus time would have no key. Beat 0 has
    // an empty list and yields nothing.
    const presses = PRESSES.flatMap(([keys, times], beat) =>
      times.map((at, i) => [t.at(beat, at), keys.split(' ')[i]!] as const),
    )
    // Times here are shares of the whole scene, so the 0.35 seconds of a press are divided by the
    // scene's duration.
    const key = vtKeySchedule(t.p, presses, 0.35 / t.k.dur)
    const [shift, alpha] = [armed(t, 'shift'), armed(t, 'alpha')]
    // Shared by the handheld and both enlarged windows, so their status bars agree. The levels
    // move gradually between 0 and 1, and a modifier counts as on above one half.
    const status = {
      app: t.beat < 4 ? 'Calculadora' : navigationTitle(t),
      shiftOn: shift > 0.5,
      alphaOn: alpha > 0.5,
    }
    // One painter for the small screen and for the large window of beat 4, so both show the same
    // content.
    const screen = (ctx: Ctx, rect: Rect) =>
      t.beat < 4 ? drawCalcScreen(ctx, rect, calculator(t)) : drawNavigation(ctx, rect, t)

    vtDevice(ctx, {
      x: 56,
      y: 124,
      alto: 466,
      a: vtRamp(t.p, 0, 0.02),
      ...status,
      shift,
      alpha,
      pulsada: key.tecla,
      prensa: key.prensa,
      // The width of the virtual screen: 560 in beat 4 is what drawNavigation is laid out for.
      pantalla: (ctx, lcd) => vtScaledView(ctx, lcd, t.beat < 4 ? 400 : 560, screen),
    })
    layer(ctx, t.window(0, 4), () => {
      // Drawn before the notes, which need the place of the app's name in this window's status
      // bar. That place can be absent, and drawNotes then leaves out its frame.
      const { estado } = vtAppWindow(ctx, [330, 124, 904, 128], {
        ...status,
        dibuja: (ctx, rect) => drawLine(ctx, rect, t),
      })
      drawLargeKeys(ctx, t, key)
      drawNotes(ctx, t, estado?.pestana)
    })
    layer(ctx, t.window(4), () => {
      drawNavigationKeys(ctx, t, key)
      // The same panel rises over the keys of the handheld and over the enlarged ones. The large
      // one starts at y 324, below the keys esc, tab, shift and alpha, so esc stays in view while
      // it is about to close the panel.
      drawRisingPanel(ctx, [60, 343, 225, 236], t)
      drawRisingPanel(ctx, [330, 324, 296, 266], t)
      vtAppWindow(ctx, [654, 124, 580, 466], { ...status, barra: 34, dibuja: screen })
    })
  },
} satisfies Scene

/** How far a modifier is armed, as seen `delay` seconds late. */
function armed(t: SceneTime, modifier: Modifier, delay = 0): number {
  // Looking at an earlier moment makes the change arrive later, which is how drawFunctionKey makes
  // its wave. The maximum then joins the separate intervals of the modifier into a single level.
  const p = t.p - delay / t.k.dur
  return Math.max(
    ...ARMED[modifier].map(([beat, from, to]) => vtSpan(p, t.at(beat, from), t.at(beat, to), 0.003)),
  )
}

function calculator(t: SceneTime) {
  const ents = [{ e: ARCSINE.input, r: ARCSINE.result, size: 30, a: t.cue(1, 0.86, 0.04) }]
  // Counts the moments already passed to know how many letters are typed: after 0.54 of beat 2 two
  // have passed, giving `ab`. The moments are those of ddx, int, lim and frac in PRESSES.
  const letters = 'abcd'.slice(0, [0.22, 0.54, 0.62, 0.7].filter((at) => t.after(2, at)).length)
  // Between the sin key at 0.56 and the 1 at 0.7 the argument is replaced by a blank, so the
  // parentheses are there before the digit. At 0.86 enter clears the line and the result appears
  // in the history. An empty string leaves `entrada` undefined.
  const line = t.during(1, 0.56, 0.86) ? ARCSINE.input.replace('1', t.after(1, 0.7) ? '1' : '\\;') : letters
  return { ents, entrada: line ? ([line, 1] as const) : undefined }
}

function drawLine(ctx: Ctx, [x, y, w]: Rect, t: SceneTime) {
  vtInputLine(ctx, x + 8, y + 8, w - 16, 52, {
    entrada: calculator(t).entrada,
    placeholder: 'Escribe una expresión',
    boton: '=',
  })
}

/**
 * Cells repeat every 121 across and 86 down, and a key takes 111 by 72, so the gaps are 10 and 14.
 * With six columns the last key ends at x 1216, inside the panel that ends at 1234.
 */
const keyRect = (column: number, row: number): Rect => [500 + 121 * column, 328 + 86 * row, 111, 72]

function drawLargeKeys(ctx: Ctx, t: SceneTime, { tecla, prensa }: KeyPress) {
  const press = (id: string) => (id === tecla ? prensa : 0)
  vtBox(ctx, 330, 312, 904, 278, { r: 18, fill: D.cuerpo2, stroke: D.borde, lw: 1 })
  for (const [row, id] of (['shift', 'alpha'] as const).entries()) {
    const rect: Rect = [350, 364 + 100 * row, 122, 72]
    // The modifier's name is also the name of the option that lights it, hence the computed
    // property.
    vtKey(ctx, vtKeyDef(id)!, rect, { [id]: armed(t, id), prensa: press(id) })
    vtPulseFrame(ctx, ...rect, t.span(0, 0.46 + 0.26 * row, 0.66 + 0.3 * row), V[id], t.lt)
    // The white frame lasts while alpha is locked by the double press at 0.38 and 0.41, until
    // shortly before it is released at 0.86.
    if (id === 'alpha') vtPulseFrame(ctx, ...rect, t.span(2, 0.45, 0.84), V.blanco, t.lt)
  }
  for (const [i, key] of FUNCTION_KEYS.entries()) drawFunctionKey(ctx, t, key, i, press(key.id))
}

/** An armed modifier rewrites the caps with what they are about to type; here, in a wave. */
function drawFunctionKey(ctx: Ctx, t: SceneTime, key: KeyDef, i: number, prensa: number) {
  // Fills six columns row by row: index 8 goes to column 2, row 1.
  const rect = keyRect(i % 6, Math.floor(i / 6))
  const [x, y, w, h] = rect
  const wave = 0.004 * i
  // In beat 0 no modifier is armed; these spans merely light the shift and alpha legends, each key
  // 0.004 of a beat after the one before.
  vtKey(ctx, key, rect, {
    prensa,
    shift: t.span(0, 0.46 + wave, 0.62 + wave),
    alpha: t.span(0, 0.74 + wave, 0.9 + wave),
  })
  for (const modifier of ['shift', 'alpha'] as const)
    layer(ctx, armed(t, modifier, 0.015 * i), () => {
      // A blank key covers the normal one, since its label would otherwise show through behind the
      // new cap. The same press depth keeps the two aligned while the key goes down.
      vtKey(ctx, { id: key.id, label: '', kind: key.kind, main: {} }, rect, { prensa })
      // Each entry of FUNCTION_KEYS is taken to have both a shift use and an alpha letter.
      const cap = modifier === 'shift' ? key.shift!.label : key.alpha!
      vtText(ctx, cap, x + w / 2, y + h / 2 + 2, { size: 32, color: D[modifier], align: 'center' })
    })
}

function drawNotes(ctx: Ctx, t: SceneTime, appName?: Rect) {
  // All the notes share one spot, midway between the window and the key panel, so their spans must
  // not overlap.
  const note = (text: string, color: string, a: number) =>
    vtChip(ctx, text, 782, 282, { ...tinted(color), size: 19, center: true, a })
  note('shift: el uso de la izquierda', V.shift, t.span(0, 0.46, 0.62))
  note('alpha: la letra de la derecha', V.alpha, t.span(0, 0.74, 0.95))
  note('sin⁻¹ = arcoseno', V.shift, t.span(1, 0.36, 0.8))
  // The cell of the seventh entry in FUNCTION_KEYS, meant to be the sin key; reordering that table
  // would move the frame to another key.
  highlight(ctx, t, keyRect(0, 1), t.span(1, 0.36, 0.6))
  vtDrawTex(ctx, `${ARCSINE.input}=\\col{oro}{\\pi/2}`, 782, 291, {
    size: 28,
    align: 'center',
    a: t.span(1, 0.89, 1),
  })
  note('1 toque: solo la siguiente tecla', V.alpha, t.span(2, 0.08, 0.32))
  note('2 toques rápidos: queda fijo', V.blanco, t.span(2, 0.44, 0.84))
  const [shift, alpha] = [t.span(3, 0.34, 0.54), t.span(3, 0.68, 0.9)]
  note('⇧ = shift', V.shift, shift)
  note('α = alpha', V.alpha, alpha)
  // Frames the strip just right of the app's name. The two spans do not overlap, so their sum
  // stays within 1.
  if (appName) highlight(ctx, t, [appName[0] + appName[2] - 5, 142, 25, 24], shift + alpha)
}

function drawNavigationKeys(ctx: Ctx, t: SceneTime, { tecla, prensa }: KeyPress) {
  vtBox(ctx, 330, 124, 296, 466, { r: 18, fill: D.cuerpo2, stroke: D.borde, lw: 1 })
  const pad: Rect = [364, 342, 228, 228]
  vtDpad(ctx, ...pad, { pulsada: tecla })
  highlight(ctx, t, pad, t.span(4, 0.04, 0.26))
  // Two by two: esc and tab above, shift and alpha below.
  for (const [i, id] of ['esc', 'tab', 'shift', 'alpha'].entries()) {
    const rect: Rect = [352 + 134 * (i % 2), 146 + 92 * Math.floor(i / 2), 118, 72]
    vtKey(ctx, vtKeyDef(id)!, rect, { prensa: id === tecla ? prensa : 0 })
    // Only esc and tab are framed, around their presses at 0.49 and at 0.68 and 0.84.
    if (i < 2) highlight(ctx, t, rect, i ? t.span(4, 0.62, 0.96) : t.span(4, 0.42, 0.54))
  }
}
