/*
 * Translates between resistor values and colour bands in both directions. The decoding section
 * reads the saved colours through `bands()`, which makes them valid for the current count, and
 * shows the resistance, its limits and the nearest standard values. The encoding section parses a
 * typed value and tries it with each band count. In both, handlers store the setting before they
 * refresh the outcome, since the outcome is computed from the settings.
 */
import {
  BAND_ROLES,
  type BandColor,
  type BandCount,
  type BandRole,
  bandChoices,
  decodeColorBands,
  encodeColorBands,
  formatTolerance,
} from '../../../../domain/physics/electricity/color-code.ts'
import {
  type ESeries,
  ESeriesTable,
  nearestESeriesValue,
} from '../../../../domain/physics/electricity/e-series.ts'
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgFill, tgNote, tgRow, tgSection, tgSegmented, tgSelect } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatReadings } from '../../kit/format.ts'
import { createOutcome, headline } from '../../kit/outcome.ts'
import { wrappedTable } from '../../kit/readouts.ts'
import { drawBandedResistor } from './banded-resistor.ts'
import type { ResistorsLab } from './settings.ts'

export function decodingSection({ settings, assign }: ResistorsLab): HTMLDetailsElement {
  /** A saved colour that means nothing in its place counts as the first that does. */
  const bands = () =>
    BAND_ROLES[settings.n].map((role, at) => {
      // Both the role and the count decide which colours are allowed, so a colour saved for one
      // count may not fit another.
      const choices = bandChoices(role, settings.n)
      return choices.find(({ id }) => id === settings.bands[at]) ?? choices[0]!
    })
  const picture = h('.ph-resistor')
  const selects = saidAs(tgRow(), { name: 'Bandas', value: () => namesOf(bands()) })
  const outcome = createOutcome(() => {
    tgFill(picture, drawBandedResistor(bands()))
    const { R, tol, tc, min, max } = decodeColorBands(bands())
    return [
      headline(`${ohms(R)} ${formatRatings(tol, tc)}`),
      tgNote(`Rango admisible: ${ohms(min, 6)} a ${ohms(max, 6)}.`),
      eSeriesNote(R),
    ]
  })

  // Rebuilds the selectors from nothing, because a new count changes their number, their labels
  // and the colours on offer.
  function offerBands() {
    const select = (role: BandRole, at: number) =>
      unsaid(
        tgSelect(
          `Banda ${at + 1} (${BAND_ROLE_LABELS[role]})`,
          bandChoices(role, settings.n).map(({ id, name }) => [id, name] as const),
          bands()[at]!.id,
          (id) => {
            // The spread makes a copy, so the saved array is not altered in place. Positions
            // beyond the current count are carried along, which lets their colours return when the
            // count goes back up.
            assign({ bands: Object.assign([...settings.bands], { [at]: id }) })
            outcome.refresh()
          },
        ),
      )
    tgFill(selects, BAND_ROLES[settings.n].map(select))
  }
  offerBands()

  const counts = COUNTS.map((count) => [String(count), `${count} bandas`] as const)
  // The count is stored first because both calls after it read `settings.n`. The third band, for
  // one, is the multiplier among four but a digit among five.
  const count = tgSegmented('Bandas', counts, String(settings.n), (n) => {
    assign({ n: Number(n) as BandCount })
    offerBands()
    outcome.refresh()
  })
  return tgSection('Código de colores', tgRow(unsaid(count)), picture, selects, outcome.el)
}

export function encodingSection(lab: ResistorsLab): HTMLDetailsElement {
  const { settings } = lab
  // One table row for one count. Four bands take their own tolerance setting; five and six share
  // the other, and the temperature coefficient is named for six only.
  function row(value: number, count: BandCount) {
    const [tol, tc] = [Number(count === 4 ? settings.tol4 : settings.tol5), Number(settings.tc)]
    const code = `${count} bandas (${formatRatings(tol, count === 6 ? tc : undefined)})`
    try {
      const { bands, R } = encodeColorBands(value, count, tol, tc)
      // The last cell shows the `R` that the encoding returns, not the value passed in.
      return [code, h('div', {}, drawBandedResistor(bands, 190), tgNote(namesOf(bands))), ohms(R)]
    } catch (error) {
      // Caught per row, so a value that one count cannot express still leaves the other rows
      // readable.
      return [code, h('span.error', {}, (error as Error).message), '—']
    }
  }
  const { el, refresh } = createOutcome(() => {
    const value = parseElectricValue(settings.value, 'Ω')
    const table = wrappedTable(
      ['Código', 'Bandas', 'Valor'],
      COUNTS.map((count) => row(value, count)),
    )
    table.classList.add('rs-codes')
    return [table, eSeriesNote(value)]
  })
  return tgSection(
    'Del valor a las bandas',
    tgRow(
      lab.textField('value', 'Valor (Ω)', refresh, { placeholder: '4,7k, 4k7, 470R, 1M', w: '150px' }),
      // The table has them.
      unsaid(lab.select('tol4', 'Tolerancia con 4 bandas', refresh)),
      unsaid(lab.select('tol5', 'Con 5 y 6 bandas', refresh)),
      unsaid(lab.select('tc', 'Coef. temp. (6 bandas)', refresh)),
    ),
    el,
  )
}

const COUNTS = [4, 5, 6] as const
const BAND_ROLE_LABELS = { digit: 'cifra', power: 'multiplicador', tol: 'tolerancia', tc: 'coef. temp.' }

/** On a screen, red, orange and brown are easily mistaken. */
const namesOf = (bands: readonly BandColor[]) => bands.map(({ name }) => name.toLowerCase()).join(', ')

/**
 * The limits of the range ask for 6 digits instead of 4: 475 Ω at 0.5 % goes down to 472.625 Ω,
 * which a shorter figure would blur.
 */
const ohms = (R: number, digits = 4) => formatEngineering(R, 'Ω', digits)
/**
 * An absent coefficient and one of zero are both left out.
 */
const formatRatings = (tol: number, tc?: number) =>
  formatReadings(formatTolerance(tol), ...(tc ? [`${tc} ppm/K`] : []))

function eSeriesNote(R: number) {
  // Written as a negation so that NaN is turned away too, which `R <= 0` would let through.
  if (!(R > 0)) return null
  const nearest = Object.keys(ESeriesTable).map(
    (name) => `${name}: ${ohms(nearestESeriesValue(R, name as ESeries))}`,
  )
  return tgNote(`Valores normalizados más cercanos. ${formatReadings(...nearest)}`)
}
