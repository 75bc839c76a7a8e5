// Each edit gives a new list and leaves the old one as it was.
import { inputTexts } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { runVectorCommand, type VectorCommandResult } from '../language/command.ts'
import { normalizeObjectName, validateObjectName } from '../language/names.ts'
import { namesIn, renameInText } from '../language/renaming.ts'
import {
  type Evaluations,
  evaluateObjects,
  type ObjectEvaluation,
  type Settings,
  type VectorItem,
} from './evaluation.ts'

type Items = readonly VectorItem[]

export const COLORS = 6
export const SLIDER = { min: -5, max: 5, step: 0.1 }

/** Runs a line. One with a name creates that object or changes it. */
export function applyCommand(
  items: Items,
  text: string,
  { color, ...settings }: Settings & { color: number },
): { items: Items; id?: string; action: 'eval' | 'create' | 'update'; res: VectorCommandResult } {
  const res = runVectorCommand(text, evaluateObjects(items, settings).env)
  const { name } = res
  if (!name) return { items, action: 'eval', res }
  const old = items.find((item) => item.name === name)
  requireName(name, items, old?.id)
  const { id, ...kept } = old ?? { id: newObjectId(items), name, color, visible: true, tail: null }
  const kind = res.value.t === 'v' ? 'vec' : 'num'
  const item = defined({ ...kept, id, kind, def: undefined, comps: undefined, value: undefined }, res, items)
  return old
    ? { items: items.map((other) => (other === old ? item : other)), id, action: 'update', res }
    : { items: [...items, item], id, action: 'create', res }
}

/** Books call points by capitals, and vectors by small letters. */
export const isPointName = (name: string): boolean => /^[A-Z]\d*$/.test(name)

/** A(3, 4) is how books write the point A = (3, 4). With a number K, K(3, 4) is a product. */
export function pointAsDefinition(text: string, items: Items): string {
  const name = /^\s*([A-Z]\d*)\s*\([^()]*[,;][^()]*\)\s*$/.exec(text)?.[1]
  const isNumber = items.some((item) => item.name === name && item.kind === 'num')
  return name && !isNumber ? text.replace('(', ' = (') : text
}

/** What named a removed object keeps its value, and what was applied by means of one stays where it is. */
export function removeObjects(items: Items, ids: readonly string[], evals: Evaluations) {
  const gone = items.filter(({ id }) => ids.includes(id)).map(({ name }) => name)
  const namesRemoved = (texts: string[]) =>
    texts.some((text) => namesIn(text, items).some((name) => gone.includes(name)))
  const frozen: string[] = []
  const left = items
    .filter(({ id }) => !ids.includes(id))
    .map((item) => {
      const evaluation = evals.get(item.id)!
      const { tail } = item
      const isLoose = Array.isArray(tail) ? namesRemoved(tail) : tail && ids.includes(tail.after)
      const placed = isLoose && evaluation.tail ? { ...item, tail: inputTexts(evaluation.tail) } : item
      if (!evaluation.val || !namesRemoved(valueTexts(item))) return placed
      frozen.push(item.name)
      return freezeObject(placed, evaluation)
    })
  return { items: left, frozen }
}

/** Free vectors gain a z of 0, or lose one. Those with another z are `kept` as they are. */
export function changeDimension(items: Items, dim: 2 | 3) {
  const changed: string[] = []
  const kept: string[] = []
  const isFlat = (texts: string[]) => texts.length < 3 || /^[-−+]?0+([.,]0*)?$/.test(texts[2]!.trim())
  const resize = (texts: string[]) => [...texts, '0'].slice(0, dim)
  const converted = items.map((item) => {
    const { comps, tail } = item
    if (item.def !== undefined || !comps || comps.length === dim) return item
    const fits = dim === 3 || (isFlat(comps) && (!Array.isArray(tail) || isFlat(tail)))
    ;(fits ? changed : kept).push(item.name)
    return fits ? { ...item, comps: resize(comps), tail: Array.isArray(tail) ? resize(tail) : tail } : item
  })
  return { items: converted, changed, kept }
}

/** The object as a free one with its present value; as it is when it has none. */
export function freezeObject(item: VectorItem, { val }: ObjectEvaluation): VectorItem {
  if (!val) return item
  const free = { ...item, def: undefined }
  if (val.t === 'v') return { ...free, comps: inputTexts(val.c) }
  return { ...free, value: val.v.toInput(), ...sliderAround(val.v.toNumber(), item) }
}

/** Every text that names the object follows it. */
export function renameObject(items: Items, id: string, typed: string): Items {
  requireName(typed, items, id)
  const [from, to] = [items.find((item) => item.id === id)!.name, normalizeObjectName(typed)]
  const follow = (text: string) => renameInText(text, from, to, items)
  return items.map((item) => ({ ...withTexts(item, follow), name: item.id === id ? to : item.name }))
}

/** The object with each of its texts changed. */
export const withTexts = (item: VectorItem, change: (text: string) => string): VectorItem => ({
  ...item,
  def: item.def && change(item.def),
  value: item.value && change(item.value),
  comps: item.comps?.map(change),
  tail: Array.isArray(item.tail) ? item.tail.map(change) : item.tail,
})

/** Whether applying a vector at the tip of the target would close a chain. */
export function wouldChainCycle(items: Items, id: string, targetId: string): boolean {
  const chain = new Set([targetId])
  for (const link of chain) {
    const tail = items.find((item) => item.id === link)?.tail
    if (tail && 'after' in tail) chain.add(tail.after)
  }
  return chain.has(id)
}

export function requireName(typed: string, items: Items, ownId?: string): void {
  const fault = validateObjectName(typed, items, ownId)
  if (fault) throw new VectorError(fault)
}

export function newObjectId(items: Items): string {
  const taken = new Set(items.map(({ id }) => id))
  for (let n = items.length + 1; ; n++) if (!taken.has(`o${n}`)) return `o${n}`
}

/** Never i, j or k, which would hide the basis. */
export function nextFreeName(items: Items, kind: VectorItem['kind']): string {
  const taken = new Set(items.map(({ name }) => name))
  for (let round = 0; ; round++) {
    const names = [...(kind === 'vec' ? 'uvwabcd' : 'tsmnpq')].map((letter) => letter + (round || ''))
    const free = names.find((name) => !taken.has(name))
    if (free) return free
  }
}

export const unusedColor = (items: readonly { color: number }[]): number | undefined =>
  [...Array(COLORS).keys()].find((color) => items.every((item) => item.color !== color))

function defined(
  item: VectorItem,
  { value, deps, comps, exprSrc }: VectorCommandResult,
  items: Items,
): VectorItem {
  if (deps.includes(item.name)) return freezeObject(item, { val: value })
  if (comps) return { ...item, comps }
  if (value.t === 's' && !deps.length)
    return { ...item, value: exprSrc, ...sliderAround(value.v.toNumber(), item) }
  const reached = new Set(deps)
  for (const name of reached) {
    if (name === item.name) throw new VectorError(`${name} depende de sí mismo (definición circular).`)
    const other = items.find((candidate) => candidate.name === name)
    for (const next of other ? valueTexts(other).flatMap((text) => namesIn(text, items)) : [])
      reached.add(next)
  }
  return { ...item, def: exprSrc }
}

const valueTexts = ({ def, comps, value = '' }: VectorItem) =>
  def === undefined ? (comps ?? [value]) : [def]

const sliderAround = (x: number, { min = SLIDER.min, max = SLIDER.max, step = SLIDER.step }: VectorItem) => ({
  min: Math.min(min, Math.floor(x)),
  max: Math.max(max, Math.ceil(x)),
  step,
})
