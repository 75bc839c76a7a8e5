/*
 * Builds the rows of controls for all the cases from one shared settings object. Each control
 * stays bound to its setting, and `showWhen` decides from the current mode and source whether it
 * is seen, so changing the case rebuilds nothing. A change ends in one of two callbacks: `refit`
 * when the range of the plots may move, `redraw` when the same range still serves.
 */
import {
  hasSlits,
  isRound,
  type Mode,
  offersSources,
  sourceOf,
} from '../../../../domain/physics/diffraction/setup.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgRow, tgSegmented } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { type DiffractionState, type FIELDS, formatGain } from './settings.ts'

/** The controls of all set-ups, each shown where it counts. `refit` follows a change of the pattern's scale. */
export function createControls(lab: Lab<typeof FIELDS>, refit: () => void, redraw: () => void) {
  const { settings: state, showWhen } = lab
  const inModes = <El extends HTMLElement>(modes: readonly Mode[], el: El) =>
    showWhen(() => modes.includes(state.mode), el)
  // The settings are assigned before `then` runs, since the callback draws from them. One press
  // can change several at once, as the sodium button does.
  const button = (label: string, changes: Partial<DiffractionState>, then = refit) =>
    tgButton(label, () => {
      lab.assign(changes)
      then()
    })
  // Two of these sliders share the key `nm`: it reads λ with a single line and λ₁ with two. Their
  // conditions exclude each other, so one setting never shows twice.
  function wavelength(key: 'nm' | 'nm2', label: string, isShown: () => boolean) {
    const slider = lab.slider(key, label, refit)
    slider.classList.add('df-wavelength')
    return showWhen(isShown, slider)
  }
  // The segmented control works with strings and the setting is a number, hence the conversions
  // both ways.
  const order = saidAs(
    tgSegmented<string>('Orden de la lupa', ORDERS, '1', (ms) => {
      lab.assign({ ms: Number(ms) })
      refit()
    }),
    { name: 'm', value: () => String(state.ms) },
  )
  // Other controls can change `ms` too, such as the sodium button, which sets it to 1; without
  // this the selected segment would lag behind.
  lab.watch(() => order.set(String(state.ms)))

  type Measure = Parameters<typeof lab.slider>[0]
  // The visible label is name plus meaning, as in "a, ancho (µm)", while `name` alone goes to
  // `saidAs`.
  const measure = (key: Measure, name: string, meaning: string, then = refit) =>
    saidAs(lab.slider(key, `${name}${meaning}`, then), { name })
  // The order here is the order on the page. The width `a` also appears twice, under another label
  // for the rectangle. `Nsp` and `sep` pass `redraw`, as they leave the range of the plots alone.
  const measures = [
    wavelength('nm', 'λ (nm)', () => sourceOf(state) === 'mono'),
    wavelength('nm', 'λ₁ (nm)', () => sourceOf(state) === 'dos'),
    wavelength('nm2', 'λ₂ (nm)', () => sourceOf(state) === 'dos'),
    showWhen(() => state.mode === 'single' || hasSlits(state), measure('a', 'a', ', ancho (µm)')),
    showWhen(() => isRound(state), measure('D', 'D', ', diámetro (µm)')),
    inModes(['rect'], lab.slider('a', 'ancho a (µm)', refit)),
    inModes(['rect'], lab.slider('b', 'alto b (µm)', refit)),
    showWhen(() => hasSlits(state), measure('d', 'd', ', separación (µm)')),
    inModes(['grating'], measure('N', 'N', ' rendijas')),
    showWhen(() => state.mode !== 'spectro', measure('L', 'L', ', a la pantalla (m)')),
    inModes(['spectro'], lab.slider('lpmm', 'líneas/mm', refit)),
    inModes(['spectro'], measure('Nsp', 'N', ' iluminadas', redraw)),
    inModes(
      ['rayleigh'],
      saidAs(
        lab.slider('sep', 'separación α / θ_R', redraw, (sep) => formatFixed(sep, 2)),
        { name: 'α/θᵣ' },
      ),
    ),
  ]

  return [
    showWhen(
      () => offersSources(state),
      tgRow(
        saidAs(lab.segmented('src', 'Fuente de luz', refit), {
          name: 'Luz',
          // Where it has sliders, those say it.
          value: () => (['mono', 'dos'].includes(state.src) ? '' : undefined),
        }),
      ),
    ),
    showWhen(
      () => offersSources(state) && state.src === 'mono',
      tgRow(LASERS.map(([name, nm]) => button(`${name} · ${formatDecimal(nm)} nm`, { nm }))),
    ),
    h(
      '.row.df-sliders',
      {},
      measures,
      unsaid(lab.slider('expo', 'exposición', redraw, formatGain, Math.log10)),
    ),
    inModes(
      ['spectro'],
      tgRow(order, button('Doblete del sodio', { src: 'Na', lpmm: 600, Nsp: 600, ms: 1 })),
    ),
    inModes(['rayleigh'], tgRow(SEPARATIONS.map(([label, sep]) => button(label, { sep }, redraw)))),
    tgRow(
      lab.checkbox('log', 'Escala log', redraw),
      lab.checkbox('halo', 'Halo de lo quemado', redraw),
      lab.checkbox('marks', 'Órdenes y cotas', redraw),
      inModes(['young'], lab.checkbox('waves', 'Ondas (Huygens)', redraw)),
    ),
  ]
}

const ORDERS = optionsOf({ 1: 'lupa m = 1', 2: 'm = 2', 3: 'm = 3' })
const LASERS = [
  ['Violeta', 405],
  ['Verde', 532],
  ['He-Ne', 632.8],
] as const
/**
 * Separations in units of θ_R: at 0.5 the two images have no valley between them, at 1 it lies at
 * 73.5 % of the peak.
 */
const SEPARATIONS = [
  ['No resueltas', 0.5],
  ['Límite de Rayleigh', 1],
  ['Resueltas', 1.8],
] as const
