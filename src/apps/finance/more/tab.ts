/** Six small calculators in one tab, of which one is seen at a time. */
import type { TextKey } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { nxBox, nxSegmented } from '../../../kit/frames/numeric/numeric-frame.ts'
import { onlyLatest } from '../../../kit/frames/only-latest.ts'
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import { createCashFlowDiagram, type Timeline } from '../parts/diagram.ts'
import {
  type Api,
  computeRow,
  createWorksheet,
  type Field,
  type FinanceView,
  type WorksheetOptions,
} from '../parts/worksheet.ts'
import * as annuity from './annuity.ts'
import * as currency from './currency.ts'
import * as discount from './discount.ts'
import * as gradient from './gradient.ts'
import * as inflation from './inflation.ts'
import * as interest from './interest.ts'

/**
 * The order here has to match that of `views` in `createView`, because a section's button is found
 * by its position.
 */
const SECTIONS = {
  interest: 'Interés',
  discount: 'Descuento',
  annuity: 'Anualidades',
  gradient: 'Gradientes',
  inflation: 'Inflación',
  currency: 'Divisas',
}
type Section = keyof typeof SECTIONS

export const schema = saved.record({
  section: saved.choice(valuesOf(SECTIONS)),
  interest: interest.schema,
  discount: discount.schema,
  annuity: annuity.schema,
  gradient: gradient.schema,
  inflation: inflation.schema,
  currency: currency.schema,
})

/**
 * All six sections are built at once and stay in the page; changing section only hides and shows
 * them, so each keeps its own sheet.
 */
export function createView(api: Api, record: saved.StateOf<typeof schema>): FinanceView {
  // Each module is passed whole, and `createSection` picks its exports by name. Renaming an export
  // such as `fields` or `oneOf` therefore changes what the section receives.
  const views: Record<Section, FinanceView> = {
    interest: createSection(api, record.interest, interest),
    discount: createSection(api, record.discount, discount),
    annuity: createSection(api, record.annuity, annuity),
    gradient: createSection(api, record.gradient, gradient),
    inflation: createSection(api, record.inflation, inflation),
    currency: createSection(api, record.currency, currency),
  }
  const all = Object.values(views)
  // `show` is hoisted, so it can be passed before its body appears, but it uses `segments` and
  // `bar` and must not run until both exist.
  const segments = unsaid(nxSegmented(optionsOf(SECTIONS), record.section, show, 'Sección'))
  const bar = createScrollRow(segments, { prev: 'Secciones anteriores', next: 'Más secciones' })

  // The one way to change section: the buttons, the menu and `render` all come through here, which
  // keeps the record, the buttons and the visible view in agreement.
  function show(section: Section) {
    record.section = section
    api.persist()
    for (const view of all) view.el.hidden = view !== views[section]
    segments.set(section)
    // The index in `all` is also the index of the button: `annuity` is third in both.
    bar.reveal(segments.children[all.indexOf(views[section])]!)
    // Comes after the view is unhidden, since a hidden element has no layout box to measure.
    views[section].render()
  }

  return {
    el: h(
      '.fi-more',
      {},
      bar.el,
      all.map(({ el }) => el),
    ),
    render: () => show(record.section),
    run: () => views[record.section].run(),
    runAgain: () => views[record.section].runAgain(),
    // Resets all the sections, not just the visible one. The section itself changes only in the
    // record; `render` is what brings it to the screen.
    reset() {
      for (const view of all) view.reset()
      record.section = 'interest'
    },
    menu: () => [optionsMenu('Más: sección', optionsOf(SECTIONS), show)],
  }
}

/**
 * What a section's module may export for its view; whatever is not named here goes on to the
 * worksheet as its options.
 */
interface SectionParts<State> extends WorksheetOptions<State, Timeline> {
  fields: Field<State>[]
  /** Whether a change of any field computes. */
  computes?: boolean
  help?: string
  /** All but one of these fields are given: the one that was found last stands at the end. */
  oneOf?(record: State): TextKey<State>[]
  /** The name of the diagram of its payments, if it has one. */
  diagram?: string
}

function createSection<State extends object>(
  api: Api,
  record: State,
  { fields, computes, help, oneOf, diagram, ...options }: SectionParts<State>,
) {
  // A section without a diagram gets neither a figure nor a `draw` function.
  const drawing = diagram ? createCashFlowDiagram(diagram) : undefined
  const sheet = createWorksheet(api, record, { ...options, draw: drawing?.draw })
  const form = sheet.form(fields, { computes })
  // For interest with F solved last, F's input is the fourth of four, and the limit passed below
  // is three. A section without `oneOf` passes no inputs.
  const values = oneOf?.(record).map((key) => sheet.inputs[key]) ?? []
  onlyLatest(values.length - 1, ...values)
  return sheet.view({
    form: [form, help && nxBox('help', help), computeRow(sheet.compute)],
    figure: drawing?.el,
  })
}
