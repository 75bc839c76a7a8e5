/*
 * Builds the tab that evaluates an integral over a region given by its limits, and the mass,
 * centre and moments of a body with a given density on that region. The texts are settled together
 * and turned into one setup, which feeds the numeric value, the exact requests, the picture and
 * the 3D scene. Mass properties run on an output of their own, so they neither wait for the value
 * nor hold it back. The tab is built for a single kind of integral and order: changing either one
 * alters the state and rebuilds the whole tab.
 */
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { heading, optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import {
  tgError,
  tgFieldsOf,
  tgNote,
  tgRow,
  tgSection,
  tgSegmented,
  tgSelect,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import type { FieldLayer } from '../../../kit/plot/field/layers.ts'
import {
  hasReversedLimits,
  type IntegralConfig,
  type IntegralSetup,
  inOtherOrder,
  integrate,
  KINDS,
  mappedBoundary,
  massProperties,
  outerFirst,
  regionMembership,
  setupIntegral,
} from '../analysis/integrals.ts'
import type { Settled } from '../analysis/quadrature.ts'
import type { Range } from '../analysis/reading.ts'
import { boxAround, integral3dItems, integralPoints } from '../scenes.ts'
import type { Api } from '../state.ts'
import { createExactPanel, settledText, typesetters, verdict } from './parts.ts'
import { type Answer, createOutput, createTab, type MultivarTab, widened } from './tab.ts'

/**
 * `kind` and `config` are taken once, here. That holds because `rebuild` makes a new tab when the
 * kind changes, while edits of the fields go into this same `config` and are seen by the next
 * `read`.
 */
export function createIntegralsTab(api: Api) {
  const form = api.state.int
  const { kind } = form
  const config: IntegralConfig = form.cfg[kind]
  const read = () => readTexts(config)
  const { display } = typesetters(api)
  const output = createOutput('Región de integración')
  const body = createOutput('')
  const [exactValue, exactMass] = [createExactPanel(api), createExactPanel(api)]

  // The limits go to the CAS in the opposite order to that of the setup; `map` has already made a
  // new array, so `reverse` leaves the setup untouched. Steps are requested only for the value of
  // the integral, not for the mass. A reply without `value` shows just the integral.
  function ask(panel: typeof exactValue, { limits, map }: IntegralSetup, f: string, name: string) {
    const ends = limits.map(({ name, lo, hi }) => [name, lo.casText, hi.casText]).reverse()
    const request = { f, limits: ends, map: map.map(({ casText }) => casText), steps: panel === exactValue }
    panel.ask<{ integral: string; value?: string }>('integral', request, ({ integral, value }) => [
      display(`${name} = ${integral}`),
      value && display(`${name} = ${value}`),
    ])
  }

  function* work(): Generator<void, Answer> {
    // Empties the mass section first. Otherwise, an error or an early return below would leave the
    // numbers of the previous input on show.
    body.run(() => ({ nodes: [] }))
    const { config } = read()
    // When the limits fit the other order of integration, the advice is shown with the picture of
    // that other setup, and neither the value nor the mass is computed.
    const misfit = inOtherOrder(kind, config)
    if (misfit) return { nodes: [tgError(misfit.advice)], picture: picture(misfit.setup) }
    const setup = setupIntegral(kind, config)
    ask(exactValue, setup, setup.f.casText, 'I')
    // Started before the integration below, so a slow or failing integral does not stop the mass
    // from being worked out.
    body.run(() => weigh(setup, config.density))
    return {
      nodes: numbers(setup, yield* integrate(setup)),
      picture: picture(setup),
      scene: () => ({ items: integral3dItems(setup), box: boxAround(integralPoints(setup)) }),
    }
  }

  function* weigh(setup: IntegralSetup, typed: string): Generator<void, Answer> {
    // A reversed limit makes its part count as negative: going from 1 to 0 measures −1, so a total
    // would be no area or mass at all.
    if (hasReversedLimits(setup)) {
      return { nodes: [tgError('Con límites invertidos no hay área, masa ni centro que medir.')] }
    }
    // A blank density means 1, and the mass then equals the size: a 2 by 3 rectangle has area 6
    // and mass 6.
    const density = setup.readDensity(typed.trim() || '1')
    ask(exactMass, setup, density.casText, 'M')
    return { nodes: bodyNumbers(setup, yield* massProperties(setup, density)) }
  }

  // The patch must come first, because the new tab reads the kind and the order from the state
  // while it is being built.
  const rebuild = (patch: () => void) => {
    patch()
    api.persist()
    api.rebuildTab('int')
  }
  const onEdit = () => tab.compute()
  // Each entry of `b` is a pair of texts, lower limit first. The cast lets the fields bind to it
  // by its indices, '0' for «desde» and '1' for «hasta». The rows follow the outermost variable
  // inwards.
  const limits = outerFirst(kind, config).map((name) => {
    const field = tgFieldsOf(api, config.b[name] as { '0': string; '1': string })
    const shown = withGreekSigns(name)
    const to = field('1', 'hasta', { title: `${shown} hasta` })
    return [field('0', `${shown} desde`), saidAs(to, { name: `${shown} hasta` })]
  })
  const { map } = config
  // Only integrals with a change of variables have a `map`; for the others the row is left out.
  const mapping = map ? (['x', 'y'] as const).map((axis) => tgFieldsOf(api, map)(axis, `${axis}(u,v) =`)) : []
  const field = tgFieldsOf(api, config)
  const integrand = field('f', 'f =', { wide: true, title: 'Integrando', onEdit })
  const density = field('density', 'densidad', { wide: true, onEdit, placeholder: '1' })
  const tab: MultivarTab = createTab(api, {
    form: [
      tgRow(
        unsaid(
          tgSelect('Tipo de integral', optionsOf(KINDS), kind, (next) => rebuild(() => (form.kind = next))),
        ),
        config.order &&
          // The limits tell it.
          unsaid(
            tgSegmented(
              'Orden de integración',
              optionsOf({ dydx: 'dy dx', dxdy: 'dx dy' }),
              config.order,
              (order) => rebuild(() => (config.order = order)),
            ),
          ),
      ),
      tgRow(integrand),
      map && tgRow(mapping),
      limits.map((pair) => tgRow(pair)),
    ],
    details: [
      tgSection('Forma exacta (CAS)', exactValue.el),
      tgSection('Masa, centro e inercia', tgRow(density), body.el, exactMass.el),
    ],
    outputs: [output, body],
    notes: () => read().notes,
    exact: {
      // The tab takes a single exact part, so this one stands for both panels.
      show() {
        exactValue.show()
        exactMass.show()
      },
    },
    work,
  })
  return tab
}

/** The texts of an integral, with numbers such as 1.500 read by one another, and what to say of that. */
function readTexts({ f, density = '', map, b, ...config }: IntegralConfig) {
  // Flattens the pairs so that all texts can be read in one go: x with limits 0 and 2 becomes x0 =
  // 0 and x1 = 2. The digit keeps these keys apart from the `x` and `y` of the map. The lines
  // below put the settled texts back into their first shape.
  const ends = Object.entries(b).flatMap(([name, pair]) => pair.map((text, end) => [name + end, text]))
  const { settled, notes } = readTogether({ f, density, ...map, ...Object.fromEntries(ends) }, [])
  const limits = Object.keys(b).map((name) => [name, [settled[`${name}0`], settled[`${name}1`]]])
  return {
    config: {
      ...config,
      f: settled.f,
      density: settled.density,
      map: map && { x: settled.x, y: settled.y },
      b: Object.fromEntries(limits),
    } satisfies IntegralConfig,
    notes,
  }
}

/**
 * What a generator function finally returns: `Found<typeof integrate>` is the value of `yield*
 * integrate(setup)`.
 */
type Found<Search extends (...given: never[]) => Generator> =
  ReturnType<Search> extends Generator<unknown, infer Result> ? Result : never

/**
 * No `integral` means the value did not settle. A negative radius silences the warning about
 * reversed limits, so at most one of the two is shown.
 */
function numbers(setup: IntegralSetup, { integral, hasNegativeRadius }: Found<typeof integrate>) {
  const { axes, kind } = setup
  return [
    heading('Valor (numérico)'),
    integral
      ? verdict('valor', `I ≈ ${settledText(integral)}`)
      : tgError(
          'El valor no se estabiliza al refinar: la integral diverge, o su valor numérico no es fiable.',
        ),
    hasNegativeRadius &&
      tgError(
        'El radio toma valores negativos: esos puntos caen al otro lado del origen y pueden contarse dos veces.',
      ),
    !hasNegativeRadius &&
      hasReversedLimits(setup) &&
      tgError(
        'Hay límites invertidos: donde el de arriba es menor que el de abajo, la integral resta. Cámbialos de orden, o separa la región donde se cruzan.',
      ),
    axes.length === 3 &&
      tgNote(
        kind === 'sph'
          ? 'El dibujo es el corte del sólido por el semiplano del primer valor de θ, con z hacia arriba.'
          : 'El dibujo es la base del sólido en el plano xy.',
      ),
  ]
}

function bodyNumbers(
  { axes }: IntegralSetup,
  { size, mass, center, moments, average }: Found<typeof massProperties>,
) {
  const text = (value: Settled) => (value ? settledText(value) : 'no fiable')
  const [measure, last] = axes.length === 2 ? ['Área', 'I_0'] : ['Volumen', 'I_z']
  // `mass` is an object, so it is truthy even when its value is 0; it is missing only when the
  // mass did not settle. That tells a centre that does not exist from one that could not be
  // computed.
  const middle = center ? `(${center.map(text).join(', ')})` : mass ? 'no hay: la masa es 0' : 'no fiable'
  // The three moments are read by position, x, y and then `last`. A size of 0 shows a dash, since
  // there is nothing to average the density over.
  return [
    tgTable(
      ['', 'valor'],
      [
        [measure, text(size)],
        ['Masa', text(mass)],
        ['Centro de masas', middle],
        ...['I_x', 'I_y', last].map((name, k) => [`Momento de inercia ${name}`, text(moments[k]!)]),
        ['Densidad media', size?.value === 0 ? '—' : text(average)],
      ],
    ),
    mass && mass.value < 0 && tgNote('La masa negativa viene de una densidad negativa.'),
  ]
}

function picture(setup: IntegralSetup): Answer['picture'] {
  const edges = mappedBoundary(setup)
  const points = edges.flat().filter((p) => p.every(Number.isFinite))
  // Without a finite point, `Math.min` and `Math.max` of nothing would give an infinite box, so
  // there is no picture.
  if (!points.length) return undefined
  const box = [0, 1].map(
    (axis): Range => [Math.min(...points.map((p) => p[axis]!)), Math.max(...points.map((p) => p[axis]!))],
  )
  const inside = regionMembership(setup)
  const layers = edges.map((pts): FieldLayer => ({ type: 'curve', pts, css: '--plot-1', width: 2 }))
  // The membership test may be missing, and then only the edges are drawn. The shading goes to the
  // front of the list, ahead of the curves.
  if (inside) layers.unshift({ type: 'region', inside, css: '--plot-1', alpha: 0.18 })
  return { view: widened(box), layers }
}
