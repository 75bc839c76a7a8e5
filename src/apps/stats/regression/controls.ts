/*
 * Builds the controls that choose what is fitted and how it is shown. They write straight into the
 * regression settings and then call back: `refit` when the fit itself must change, `redraw` when
 * only its display does. Which controls appear, and which look pressed, is settled when they are
 * built, so they have to be built anew after a change.
 */
import { RegressionModelTable } from '../../../domain/statistics/regression/models.ts'
import { type Children, type Option, optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { boundSelect, groupedSelect, type OptionGroup, pairSelects, toolButton } from '../parts/controls.ts'
import type { StatsState } from '../state.ts'
import { REGRESSION_EXAMPLES, type RegressionExample } from './examples.ts'

type Settings = StatsState['reg']

const MODELS = Object.values(RegressionModelTable).map(({ id, name }): Option => [id, name])
const DEGREES = [2, 3, 4, 5, 6, 7, 8].map((degree): Option => [String(degree), `grado ${degree}`])
const METHODS = optionsOf({ lm: 'mínimos cuadrados (LM)', linearized: 'linealizado (calculadora)' })
/**
 * `next` makes a cycle that a single button steps through: none, mean, pred and none again.
 */
const BANDS = {
  none: { label: 'Sin banda', next: 'mean' },
  mean: { label: 'Banda: media', next: 'pred' },
  pred: { label: 'Banda: predicción', next: 'none' },
} as const
const EXAMPLES: OptionGroup[] = [
  ['', [['', '— ejemplo —']]],
  ...MODELS.map(
    ([id, name]): OptionGroup => [
      name,
      REGRESSION_EXAMPLES.filter(({ m }) => m === id).map(({ n }) => [n, n]),
    ],
  ),
]

/** What is fitted to what. `example` is the name of the one that the lists hold. */
export function fitControls(
  state: StatsState,
  example: string,
  refit: () => void,
  load: (example?: RegressionExample) => void,
): Children {
  const settings = state.reg
  const { model, compare } = settings
  // The list offers the comparison as if it were one more model, while the settings keep it as a
  // separate flag; this object stands between the two.
  const choice = { model: compare ? 'compare' : model }
  function chooseModel() {
    settings.compare = choice.model === 'compare'
    // Choosing the comparison leaves `settings.model` alone, so the last single model is still
    // known afterwards.
    if (!settings.compare) settings.model = choice.model
    refit()
  }
  return [
    ...pairSelects(state, settings, refit),
    // The equation has these in its heading.
    ...[
      boundSelect('Modelo', choice, 'model', [...MODELS, ['compare', 'Comparar los 8 (AIC)']], chooseModel),
      ...(compare || model === 'polynomial'
        ? [boundSelect('Grado', settings, 'degree', DEGREES, refit)]
        : []),
      ...(compare || model === 'exponential' || model === 'power'
        ? [boundSelect('Ajuste', settings, 'method', METHODS, refit)]
        : []),
      groupedSelect(`Ejemplos (${REGRESSION_EXAMPLES.length})`, EXAMPLES, example, (name) =>
        load(REGRESSION_EXAMPLES.find(({ n }) => n === name)),
      ),
    ].map(unsaid),
  ]
}

/** How the fit is shown. */
export function viewTools(settings: Settings, redraw: () => void): Children {
  // Makes a click handler. The change is computed while building, so `!edit` and the next band
  // refer to the settings of that moment, not of the click.
  const sets = (change: Partial<Settings>) => () => {
    Object.assign(settings, change)
    redraw()
  }
  const { view, band, edit } = settings
  return [
    toolButton('Curva', sets({ view: 'curve' }), undefined, view === 'curve'),
    toolButton('Residuos', sets({ view: 'residuals' }), undefined, view === 'residuals'),
    toolButton(
      BANDS[band].label,
      sets({ band: BANDS[band].next }),
      'Banda de confianza de la media / de predicción',
      band !== 'none',
    ),
    toolButton(
      '✎ Editar puntos',
      sets({ edit: !edit }),
      'Arrastra puntos; toca en vacío para añadir; doble toque para borrar',
      edit,
    ),
  ]
}
