import { coordinateTexts } from '../../../domain/geometry/read-numbers.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { type Guess, guessTexts, settleText, shownMark } from '../../../engines/tree/number-marks.ts'
import { runVectorCommand } from '../language/command.ts'
import type { VectorEnv } from '../language/evaluate.ts'
import { normalizeObjectName } from '../language/names.ts'
import { renameInText } from '../language/renaming.ts'
import { operandNames, type VectorField } from '../operations/table.ts'
import type { VectorsAppState } from '../state.ts'
import {
  applyCommand,
  COLORS,
  newObjectId,
  nextFreeName,
  pointAsDefinition,
  removeObjects,
  renameObject,
  requireName,
  SLIDER,
  unusedColor,
  withTexts,
} from './edits.ts'
import { type Evaluations, evaluateObjects, type ObjectEvaluation, type VectorItem } from './evaluation.ts'
import { ask, askedVectors, choose, chooseIn, endQuestion, findOperands } from './question.ts'

/**
 * The objects, their values and the selection. `state.items` and `state.sel` change only through it;
 * whoever changes another part of the state calls `persist`.
 */
export class VectorObjectModel {
  private evals: Evaluations = new Map()
  /** The numbers that were typed last into each field. What this app writes there, without commas, tells nothing of who uses it. */
  private readonly typed = new Map<string, readonly string[]>()

  constructor(
    readonly state: VectorsAppState,
    readonly persist: () => void,
    private readonly angle: () => AngleUnit,
    private readonly onChange: () => void,
  ) {
    this.typed.set(
      '',
      this.standing().filter((own) => shownMark(own) === ','),
    )
    this.evaluate()
  }

  ev(id: string): ObjectEvaluation {
    return this.evals.get(id) ?? {}
  }

  item(id: string | undefined) {
    return this.state.items.find((item) => item.id === id)
  }

  vectorNames(): string[] {
    return [...this.sizes().keys()]
  }

  /** In the order of the list. */
  selected() {
    return this.state.items.filter(({ id }) => this.state.sel.includes(id))
  }

  /** Knows only the objects that have a value. */
  env(): VectorEnv {
    const get = (name: string) => this.ev(this.state.items.find((item) => item.name === name)?.id ?? '').val
    return { ...this.settings(), get }
  }

  setItems(items: readonly VectorItem[], { select }: { select?: string[] } = {}) {
    const made = select?.filter((id) => !this.item(id)) ?? []
    this.state.items = [...items]
    if (select) this.state.sel = select
    this.state.made = [...this.state.made, ...this.namesOf(made)]
    this.recompute()
  }

  patch(id: string, fields: Partial<VectorItem>) {
    this.setItems(this.state.items.map((item) => (item.id === id ? { ...item, ...fields } : item)))
  }

  /**
   * What was typed into a field, and what to say of its `numbers`. Those that still stand in any field tell how 1.500 is
   * meant, here and where it stands already: what that has settled is kept in plain digits.
   */
  type(field: string, text: string, numbers: readonly string[]): { settled: string; notes: string[] } {
    const standing = [...this.standing(), ...numbers]
    const typed = [...this.typed.set(field, numbers).values()].flat()
    const all = typed.filter((own) => standing.includes(own))
    const guesses: Guess[] = []
    const settle = (own: string) => {
      if (!all.includes(own)) return own
      const reading = settleText(own, all)
      if (numbers.includes(own) || own !== reading.text) guesses.push(...reading.guesses)
      return reading.text
    }
    const settled = changeEach(text, numbers, settle)
    const items = this.changeNumbers(settle)
    if (JSON.stringify(items) !== JSON.stringify(this.state.items)) this.setItems(items)
    return { settled, notes: guessTexts(guesses) }
  }

  private standing(): string[] {
    const found: string[] = []
    this.changeNumbers((own) => {
      found.push(own)
      return own
    })
    return found
  }

  /** Those of the operands in place; gives the objects with theirs. */
  private changeNumbers(change: (number: string) => string): VectorItem[] {
    const { op, items } = this.state
    for (const field of ['P', 'Q'] as const) {
      op[field] = changeEach(op[field], coordinateTexts(op[field]), change)
    }
    for (const field of ['k', 'ka', 'kb'] as const) op[field] = change(op[field])
    return items.map((item) => withTexts(item, change))
  }

  changeSelected(change: (item: VectorItem) => VectorItem) {
    if (!this.state.sel.length) return
    this.setItems(this.state.items.map((item) => (this.state.sel.includes(item.id) ? change(item) : item)))
  }

  /** One of the vectors that are asked about is only looked at. */
  select(ids: string[]) {
    this.state.sel = ids
    const names = this.namesOf(ids)
    const asked = askedVectors(this.state, this.sizes())
    if (names.length) choose(this.state, names.length > 1 ? names : [''])
    if (names.length > 1 || names.some((name) => !asked.includes(name))) ask(this.state, names)
    this.persist()
    this.onChange()
  }

  /** The vector that now stands in a field of the operation has been chosen there. */
  chooseOperand(field: VectorField) {
    const { op, items } = this.state
    const names = operandNames(op)
    // One of several is looked at alone.
    if (names.length > 1) ask(this.state, names)
    else this.select(items.filter(({ name }) => name === op[field]).map(({ id }) => id))
    chooseIn(this.state, field)
  }

  toggleSelected(id: string) {
    const { sel } = this.state
    this.select(sel.includes(id) ? sel.filter((other) => other !== id) : [...sel, id])
  }

  /** Called before each answer. */
  findOperands() {
    findOperands(this.state, this.sizes(), this.namesOf(this.state.sel))
    endQuestion(this.state, this.sizes())
  }

  create(kind: VectorItem['kind'], fields: Partial<VectorItem> = {}): string {
    const { items, dim } = this.state
    const id = newObjectId(items)
    const color = unusedColor(items.filter((item) => item.kind === 'vec')) ?? items.length % COLORS
    const start =
      kind === 'num' ? { value: '1', ...SLIDER } : { comps: dim === 3 ? ['1', '1', '1'] : ['2', '1'] }
    const item = {
      id,
      name: nextFreeName(items, kind),
      kind,
      color,
      visible: true,
      tail: null,
      ...start,
      ...fields,
    }
    this.setItems([...items, item], { select: [id] })
    return id
  }

  rename(id: string, typed: string) {
    const items = renameObject(this.state.items, id, typed)
    const old = this.state.items
    const follow = (text: string) => renameInText(text, this.item(id)!.name, normalizeObjectName(typed), old)
    const { op } = this.state
    for (const field of ['a', 'b', 'c', 'k', 'ka', 'kb', 'P', 'Q'] as const) op[field] = follow(op[field])
    op.list = op.list.map(follow)
    for (const names of Object.values(op.chosen)) names.splice(0, names.length, ...names.map(follow))
    this.state.made = this.state.made.map(follow)
    this.setItems(items)
  }

  /** Gives the names of the objects that had to be frozen. */
  remove(ids: readonly string[]): string[] {
    const { items, frozen } = removeObjects(this.state.items, ids, this.evals)
    this.setItems(items)
    return frozen
  }

  command(typed: string) {
    const text = pointAsDefinition(typed, this.state.items)
    const outcome = this.run(text)
    if (outcome.id) this.setItems(outcome.items, { select: [outcome.id] })
    const made = this.item(outcome.id)
    /** The answer as the objects are now; undefined when it no longer holds. */
    const again = () => {
      if (made !== this.item(outcome.id)) return undefined
      try {
        return made && made.def === undefined ? outcome.res : runVectorCommand(text, this.env())
      } catch {
        return undefined
      }
    }
    return { ...outcome, again }
  }

  /** Defines a new object, never one that exists. The operands stay as they are, so the result on show does. */
  saveAs(typed: string, expression: string, tail: VectorItem['tail'] = null): string {
    requireName(typed, this.state.items)
    const name = normalizeObjectName(typed)
    const { items, id } = this.run(`${name} = ${expression}`)
    this.state.sel = [id!]
    this.setItems(items.map((item) => (item.id === id ? { ...item, tail } : item)))
    return name
  }

  /** After a change of the objects, of the dimension or of the angle unit. */
  recompute() {
    this.evaluate()
    // Now, so that one step back takes both.
    findOperands(this.state, this.sizes(), this.namesOf(this.state.sel))
    this.persist()
    this.onChange()
  }

  private settings() {
    return { dim: this.state.dim, angle: this.angle() }
  }

  private run(text: string) {
    const { items } = this.state
    return applyCommand(items, text, { ...this.settings(), color: unusedColor(items) ?? 0 })
  }

  private evaluate() {
    this.evals = evaluateObjects(this.state.items, this.settings()).evals
    this.state.sel = this.state.sel.filter((id) => this.evals.has(id))
  }

  private sizes() {
    const sizes = this.state.items.map(({ id, name }) => {
      const { val } = this.ev(id)
      return [name, val?.t === 'v' ? val.c.length : 0] as const
    })
    return new Map(sizes.filter(([, size]) => size))
  }

  private namesOf(ids: string[]) {
    return ids.map((id) => this.item(id)).flatMap((item) => (item?.kind === 'vec' ? item.name : []))
  }
}

const changeEach = (whole: string, parts: readonly string[], change: (part: string) => string) =>
  parts.reduce((text, part) => text.replace(part, change(part)), whole)
