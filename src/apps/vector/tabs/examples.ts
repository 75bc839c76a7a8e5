/*
 * Lists the ready-made fields as buttons grouped by category, with a search that narrows them. All
 * buttons are built once; filter only hides or shows them and keeps the visible ones in `matches`,
 * through which the cursor moves. Clicking, pressing enter and the menu all end in the api's load.
 */
import { hasWords, normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { textInput } from '../../../kit/frames/controls.ts'
import { type TgTab, tgLatex } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { EXAMPLES, modelOfExample, type VectorExample } from '../fields/examples.ts'
import { SYSTEMS } from '../fields/systems.ts'
import type { VectorTabContext } from '../state.ts'
import { fieldLatex } from '../writing/question.ts'

/** Ready-made fields, by category, with a search. */
export function createExamplesTab(api: VectorTabContext): TgTab {
  const entries = EXAMPLES.map((example) => ({ example, button: exampleButton(api, example) }))
  // A Set keeps the order of first appearance, so categories follow the order of EXAMPLES.
  const groups = [...new Set(EXAMPLES.map(({ cat }) => cat))].map((cat) => {
    const members = entries.filter(({ example }) => example.cat === cat)
    return {
      cat,
      members,
      el: h(
        'section.vc-group',
        {},
        h('h3', {}, cat),
        members.map(({ button }) => button),
      ),
    }
  })
  const search = textInput('Buscar ejemplos', '', {
    type: 'search',
    class: 'tg-in',
    placeholder: 'Buscar (Gauss, vórtice, esféricas…)',
    oninput: filter,
  })
  let matches = entries
  let cursor = 0

  function filter() {
    const query = normalizeSearchText(search.value)
    // The name, category, description and system label are searched together, normalized in the
    // same way as the query.
    matches = entries.filter(({ example: { name, cat, desc, system } }) =>
      hasWords(normalizeSearchText(`${name} ${cat} ${desc} ${SYSTEMS[system].label}`), query),
    )
    for (const entry of entries) entry.button.hidden = !matches.includes(entry)
    // Runs after the buttons have been updated, since a group disappears when all of its own are
    // hidden.
    for (const { el, members } of groups) el.hidden = members.every(({ button }) => button.hidden)
    moveTo(0)
  }

  function moveTo(place: number) {
    // Adding the length lets -1 wrap: with 5 matches it gives 4. With none, the remainder by zero
    // is NaN and becomes 0, so no entry is marked and enter does nothing.
    cursor = (place + matches.length) % matches.length || 0
    for (const entry of entries) entry.button.ariaCurrent = String(entry === matches[cursor])
  }

  moveTo(0)
  return {
    el: h(
      '.vc-stack',
      {},
      search,
      h(
        '.vc-stack',
        { role: 'list' },
        groups.map(({ el }) => el),
      ),
    ),
    render() {},
    handleKey({ action }) {
      if (action === 'enter') matches[cursor]?.button.click()
      else if (action === 'up' || action === 'down') {
        moveTo(cursor + (action === 'up' ? -1 : 1))
        matches[cursor]?.button.scrollIntoView({ block: 'nearest' })
      } else return false
      return true
    },
    // The menu offers every example, whatever the search has hidden.
    menu: () =>
      groups.map(({ cat, members }) => ({
        label: cat,
        children: members.map(({ example }) => ({ label: example.name, run: () => api.load(example) })),
      })),
  }
}

function exampleButton({ ctx, model, load }: VectorTabContext, example: VectorExample) {
  const { name, system, desc } = example
  return h(
    'button.card.vc-example',
    { type: 'button', role: 'listitem', onclick: () => load(example) },
    h('strong', {}, name, h('span.badge', {}, SYSTEMS[system].label)),
    tgLatex(ctx, fieldLatex(modelOfExample(example, model))),
    h('span.note', {}, desc),
  )
}
