import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { needed } from '../../../../kit/frames/needed.ts'
import { optional } from '../../../../kit/frames/optional.ts'
import { tgNote, tgRow, tgSegmented, tgSelect } from '../../../../kit/frames/tool-parts.ts'
import { isTravelling } from '../../../../shell/undo/typing.ts'
import { isDoubtful, isOfThisProblem } from '../../../../shell/writing/problem.ts'
import { formatFixed } from '../../kit/format.ts'
import { gravityControls } from '../../kit/gravity.ts'
import type { Lab } from '../../kit/lab.ts'
import { isShown, leaveExample, typeAlong, whenTyped } from '../../kit/own-values.ts'
import { EXAMPLES, type FIELDS, FRICTION_PAIRS, type Settings } from './settings.ts'

interface Reactions {
  /** The motion is another. */
  restart(): void
  /** So is the size of the scene. */
  reshape(): void
  redraw(): void
}

export function createControls(lab: Lab<typeof FIELDS>, { restart, reshape, redraw }: Reactions) {
  const { settings } = lab
  const examples = listOf(
    'Ejemplo',
    'Ejemplos…',
    EXAMPLES.map(([label]) => label),
    loadExample,
  )
  const shownExample = () => EXAMPLES.findIndex(([, fields]) => isShown(settings, fields))
  lab.watch(() => examples.show(shownExample()))

  function loadExample(index: number) {
    lab.assign(EXAMPLES[index]![1])
    friction.forget()
    forgetStart()
    reshape()
  }

  const start = optional(lab.slider('s0', 'x₀ (m, desde el pie)', restart, (s0) => `${formatFixed(s0, 2)} m`))
  const velocity = (v0: number) => formatFixed(v0, 1) + (v0 > 0 ? ' ↗' : v0 < 0 ? ' ↙' : '')
  const length = optional(lab.slider('L', 'L (m)', reshape))
  const speed = optional(lab.slider('v0', 'v₀ (m/s, + sube)', restart, velocity), '0')
  const [slope, block] = [lab.slider('th', 'θ (°)', reshape, degrees), lab.slider('m', 'm (kg)', restart)]
  const friction = frictionControls(lab, [slope, block], restart)
  const force = optional(lab.slider('F', 'F (N)', restart))
  const tilt = optional(lab.slider('phi', 'φ (° desde el plano)', restart, degrees), '0')
  const hanging = optional(lab.slider('m2', 'm₂ (kg)', restart))
  const given = { th: slope, m: block, ...friction.sliders, L: length, v0: speed, s0: start }
  needed(...Object.values(given))
  leaveExample(
    lab,
    { ...given, F: force, phi: tilt, m2: hanging },
    () => EXAMPLES[shownExample()]?.[1],
    EXTRAS,
    (isOfExample) => {
      const { v0, L, fuerza, polea } = settings
      if (isOfExample('s0') && !fuerza && !polea) lab.assign({ s0: v0 > 0 ? 0 : L })
      forgetStart()
      reshape()
    },
  )
  const { isPlaced, forget: forgetStart } = startAtEnd(lab, start, [length, speed])

  const surface = tgSegmented('Superficie', SURFACES, settings.metal ? 'metal' : 'madera', (kind) => {
    lab.assign({ metal: kind === 'metal' })
    redraw()
  })

  const rows = [
    tgRow(examples.el, slope, block),
    ...friction.rows,
    gravityControls(lab, restart),
    tgRow(length, speed, start),
    tgRow(lab.checkbox('fuerza', 'Fuerza aplicada F', reshape)),
    lab.showWhen(() => settings.fuerza, tgRow(force, tilt)),
    tgRow(lab.checkbox('polea', 'Polea en la cima con masa colgante m₂', reshape)),
    lab.showWhen(() => settings.polea, tgRow(hanging)),
    tgRow(
      lab.checkbox('dcl', 'Diagrama de cuerpo libre', redraw),
      lab.checkbox('comps', 'Componentes del peso', redraw),
      lab.checkbox('ejes', 'Ejes inclinados', redraw),
      surface,
    ),
    tgNote(
      'Arrastra el anillo de la cima (el de la flecha curva ⇅) para cambiar θ, o el bloque para elegir dónde empieza. Pausa la animación para arrastrar.',
    ),
  ]
  /** A block that nobody placed, and that is pushed against its end of the slope, begins at the other. False when it stays. */
  function turnStart() {
    if (isPlaced()) return false
    lab.assign({ s0: settings.s0 > 0 ? 0 : settings.L })
    forgetStart()
    return true
  }
  return { rows, loadExample, turnStart }
}

function frictionControls(lab: Lab<typeof FIELDS>, slope: readonly HTMLElement[], restart: () => void) {
  const warning = (follower: 'mus' | 'muk', taken: string) =>
    lab.showWhen(
      () => lab.wanted(follower) !== lab.settings[follower],
      tgNote(
        `μₖ no puede superar a μₛ (cuesta más arrancar un bloque que mantenerlo deslizando): se toma ${taken}.`,
      ),
    )
  const names = FRICTION_PAIRS.map(
    ({ name, mus, muk }) => `${name} (μₛ ${formatDecimal(mus)}, μₖ ${formatDecimal(muk)})`,
  )
  const pairs = listOf('Materiales', 'Elegir materiales…', names, (index) => {
    const { mus, muk } = FRICTION_PAIRS[index]!
    lab.assign({ mus, muk })
    restart()
  })

  /** The coefficients are no longer those that the list speaks of. */
  const forget = () => pairs.show(-1)
  forget()

  function move() {
    forget()
    restart()
  }
  const slider = (key: 'mus' | 'muk', label: string) =>
    optional(
      lab.slider(key, label, move, (mu) => formatFixed(mu, 2)),
      '0',
    )
  const coefficients = [slider('mus', 'μₛ, estático'), slider('muk', 'μₖ, dinámico')] as const
  oneForBoth(coefficients, slope, () => `${lab.settings.th} ${lab.settings.m}`)
  return {
    rows: [tgRow(...coefficients, pairs.el), warning('mus', 'μₛ = μₖ'), warning('muk', 'μₖ = μₛ')],
    sliders: { mus: coefficients[0], muk: coefficients[1] },
    forget,
  }
}

/** Each as it is without an example. */
const EXTRAS: Partial<Settings>[] = [
  { v0: 0 },
  { L: 5 },
  { fuerza: false, F: 20, phi: 0 },
  { polea: false, m2: 2 },
]

/**
 * A block whose start no problem tells is let go at the top, or thrown up from the foot. One that was placed stays there while
 * the slope is the same, and so does one that is pulled.
 */
function startAtEnd(lab: Lab<typeof FIELDS>, start: HTMLElement, written: readonly HTMLElement[]) {
  const { settings } = lab
  const slope = () => `${settings.th} ${settings.m}`
  let placed = ''
  let known = lab.wanted('s0')
  lab.watch(() => {
    if (known === lab.wanted('s0')) return
    known = lab.wanted('s0')
    placed = isTravelling ? '' : slope()
  })
  const forget = () => (placed = '')
  const isPlaced = () => placed === slope()
  for (const slider of written) {
    whenTyped(slider, (field) => {
      if (isPlaced() || settings.fuerza || settings.polea) return
      typeAlong(field, start, String(settings.v0 > 0 ? 0 : settings.L))
      forget()
    })
  }
  return { isPlaced, forget }
}

/**
 * Most problems give one coefficient of friction. The one that is written for another block or slope, before or after that, is
 * both until the other one is written, too: that of the last problem would hold a block that slides.
 */
function oneForBoth(sliders: readonly HTMLElement[], slope: readonly HTMLElement[], problem: () => string) {
  let known = ''
  const fieldOf = (slider: HTMLElement) => slider.querySelector<HTMLInputElement>('.tg-sval')!
  for (const control of [...sliders, ...slope]) {
    whenTyped(control, (typed) => {
      const given = sliders.filter((slider) => {
        const field = fieldOf(slider)
        return isOfThisProblem(field) && !isDoubtful(field)
      })
      if (known === problem() || !given.length) return
      known = problem()
      const other = sliders.find((slider) => !given.includes(slider))
      if (other) typeAlong(typed, other, fieldOf(given[0]!).value)
    })
  }
}

/** A list whose items are known by their index; the placeholder is shown for −1. */
function listOf(label: string, placeholder: string, items: string[], choose: (index: number) => void) {
  const options = items.map((item, index) => [String(index), item] as const)
  const el = tgSelect<string>(
    label,
    [['', placeholder], ...options],
    '',
    (index) => index && choose(Number(index)),
  )
  el.classList.add('pi-list')
  return { el, show: (index: number) => el.set(index < 0 ? '' : String(index)) }
}

const SURFACES = optionsOf({ madera: 'Madera', metal: 'Metal' })

const degrees = (angle: number) => `${formatDecimal(angle)}°`
