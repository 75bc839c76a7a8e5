/*
 * Builds the rows of controls for the inclined plane, and returns them with the function that
 * loads an example. Each control writes its setting through `lab` and then calls the reaction that
 * fits the reach of the change: a redraw, a new solution, or a new solution with a new view. The
 * lists of examples and materials store no setting of their own; they are brought back in line
 * with the settings whenever those move away from what they name.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgNote, tgRow, tgSegmented, tgSelect } from '../../../../kit/frames/tool-parts.ts'
import { sliderTexts } from '../../../../shell/writing/slider.ts'
import { formatFixed } from '../../kit/format.ts'
import { gravityControls } from '../../kit/gravity.ts'
import type { Lab } from '../../kit/lab.ts'
import { EXAMPLES, type FIELDS, FRICTION_PAIRS, type Settings } from './settings.ts'

interface Reactions {
  /** The motion is another. */
  restart(): void
  /** So is the size of the scene. */
  reshape(): void
  /**
   * Only the look has changed, so the solution and the time reached are kept.
   */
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
  // Compares just the fields that the example names; other settings may have any value without it
  // ceasing to be the one shown.
  const isShown = ([, fields]: (typeof EXAMPLES)[number]) =>
    Object.entries(fields).every(([key, value]) => settings[key as keyof Settings] === value)
  // When no example matches, `findIndex` gives −1, which is the index that brings back the
  // placeholder.
  lab.watch(() => examples.show(EXAMPLES.findIndex(isShown)))

  // The list of materials is cleared because the coefficients may no longer be the pair it names.
  // The view is fitted again, since an example can change the size of the scene.
  function loadExample(index: number) {
    lab.assign(EXAMPLES[index]![1])
    friction.forget()
    reshape()
  }

  // The arrow tells the sense of the motion along the slope; a speed of zero has none.
  const velocity = (v0: number) => formatFixed(v0, 1) + (v0 > 0 ? ' ↗' : v0 < 0 ? ' ↙' : '')
  const speed = lab.slider('v0', 'v₀ (m/s, + sube)', restart, velocity)
  saidAs(speed, {
    // Puts the unit after the number and before the arrow, so that "2.0 ↗" is said as "2.0 m/s ↗".
    // The lookahead also accepts the end of the text, for a zero without an arrow.
    value: () => sliderTexts.get(speed.control!)!.replace(/[\d.,]+(?= [↗↙]|$)/, '$& m/s'),
  })
  const friction = frictionControls(lab, restart)

  const surface = tgSegmented('Superficie', SURFACES, settings.metal ? 'metal' : 'madera', (kind) => {
    lab.assign({ metal: kind === 'metal' })
    redraw()
  })

  // The angle, the length, the applied force and the pulley call `reshape` because they alter what
  // has to fit in view. The masses, the starting values and the friction leave the view as it is.
  const rows = [
    tgRow(
      unsaid(examples.el),
      lab.slider('th', 'θ (°)', reshape, degrees),
      lab.slider('m', 'm (kg)', restart),
    ),
    ...friction.rows,
    gravityControls(lab, restart),
    tgRow(
      lab.slider('L', 'L (m)', reshape),
      speed,
      lab.slider('s0', 'x₀ (m, desde el pie)', restart, (s0) => `${formatFixed(s0, 2)} m`),
    ),
    tgRow(lab.checkbox('fuerza', 'Fuerza aplicada F', reshape)),
    lab.showWhen(
      () => settings.fuerza,
      tgRow(lab.slider('F', 'F (N)', restart), lab.slider('phi', 'φ (° desde el plano)', restart, degrees)),
    ),
    tgRow(lab.checkbox('polea', 'Polea en la cima con masa colgante m₂', reshape)),
    lab.showWhen(() => settings.polea, tgRow(lab.slider('m2', 'm₂ (kg)', restart))),
    tgRow(
      lab.checkbox('dcl', 'Diagrama de cuerpo libre', redraw),
      lab.checkbox('comps', 'Componentes del peso', redraw),
      lab.checkbox('ejes', 'Ejes inclinados', redraw),
      unsaid(surface),
    ),
    tgNote(
      'Arrastra el anillo de la cima (el de la flecha curva ⇅) para cambiar θ, o el bloque para elegir dónde empieza. Pausa la animación para arrastrar.',
    ),
  ]
  return { rows, loadExample }
}

function frictionControls(lab: Lab<typeof FIELDS>, restart: () => void) {
  // Appears when the value asked for differs from the one in force, which the limits have
  // corrected. If μₛ is wanted at 0.2 but held at 0.3 by a μₖ of 0.3, the note for `mus` is shown.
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
  // Calls `restart` and not `move`, which would clear the choice just made. The sliders use
  // `move`, since a hand-set value no longer belongs to a listed pair.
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
  const slider = (key: 'mus' | 'muk', name: string, kind: string) =>
    saidAs(
      lab.slider(key, `${name}, ${kind}`, move, (mu) => formatFixed(mu, 2)),
      { name },
    )
  return {
    rows: [
      tgRow(slider('mus', 'μₛ', 'estático'), slider('muk', 'μₖ', 'dinámico'), unsaid(pairs.el)),
      warning('mus', 'μₛ = μₖ'),
      warning('muk', 'μₖ = μₛ'),
    ],
    forget,
  }
}

/** A list whose items are known by their index; the placeholder is shown for −1. */
function listOf(label: string, placeholder: string, items: string[], choose: (index: number) => void) {
  const options = items.map((item, index) => [String(index), item] as const)
  // The placeholder has the empty string as its value, so picking it chooses nothing. The first
  // item still works, because "0" is a non-empty string and counts as true.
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
