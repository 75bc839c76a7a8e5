import { optionsOf } from '../../../kit/frames/controls.ts'
/** Six small calculators in one tab, of which one is seen at a time. */
import { nxSegmented } from '../../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import { type Api, type FinanceView, valuesOf } from '../parts/worksheet.ts'
import * as annuity from './annuity.ts'
import * as currency from './currency.ts'
import * as discount from './discount.ts'
import * as gradient from './gradient.ts'
import * as inflation from './inflation.ts'
import * as interest from './interest.ts'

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

export function createView(api: Api, record: saved.StateOf<typeof schema>): FinanceView {
  const views: Record<Section, FinanceView> = {
    interest: interest.createView(api, record.interest),
    discount: discount.createView(api, record.discount),
    annuity: annuity.createView(api, record.annuity),
    gradient: gradient.createView(api, record.gradient),
    inflation: inflation.createView(api, record.inflation),
    currency: currency.createView(api, record.currency),
  }
  const all = Object.values(views)
  const segments = nxSegmented(optionsOf(SECTIONS), record.section, show, 'Sección')
  const bar = createScrollRow(segments, { prev: 'Secciones anteriores', next: 'Más secciones' })

  function show(section: Section) {
    record.section = section
    api.persist()
    for (const view of all) view.el.hidden = view !== views[section]
    segments.set(section)
    bar.reveal(segments.children[all.indexOf(views[section])]!)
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
    reset() {
      for (const view of all) view.reset()
      record.section = 'interest'
    },
    menu: () => [optionsMenu('Más: sección', optionsOf(SECTIONS), show)],
  }
}
