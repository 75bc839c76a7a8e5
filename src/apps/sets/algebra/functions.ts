/** Correspondences between finite sets, and whether they are functions. */

import { readPart } from '../../../domain/logic/connectives.ts'
import { evalFol } from '../../../domain/logic/first-order/evaluate.ts'
import { parseFolTerm } from '../../../domain/logic/first-order/syntax.ts'
import {
  compareSetValues,
  type SetValue,
  setValueKey,
  formatSetValue as show,
} from '../../../domain/sets/finite-set.ts'
import { type Arrow, readArrows } from './elements.ts'
import type { Verdict } from './relations.ts'

/** Equal values share it: numbers that agree to 12 digits, unless both are known exactly. */
export function imageKey(value: SetValue): string {
  if (Array.isArray(value)) return `(${value.map(imageKey)})`
  return setValueKey(
    typeof value === 'number' && !Number.isSafeInteger(value) ? Number(value.toPrecision(12)) : value,
  )
}

/** The distinct values, in order. */
export const distinct = (values: SetValue[]) =>
  [...new Map(values.map((value) => [imageKey(value), value])).values()].sort(compareSetValues)

/** From "(1,a), (2,b)", "1→a, 2→b" or a rule in x. Where the rule has no value there is no arrow. Throws what cannot be read. */
export function functionFromRule(A: SetValue[], B: SetValue[], typed: string): Arrow[] {
  const text = readArrows(typed)
  if (typeof text !== 'string') return text
  if (!text.trim()) throw new Error('Escribe la regla (p. ej. 2x + 1) o los pares (1,a), (2,b).')
  const name = /^\s*(?:(?:y|[fgh]\s*\(\s*x\s*\))\s*=|(?:[fgh]\s*:)?\s*x\s*(?:→|->|[↦⟼]))|/.exec(text)![0]
    .length
  const rule = readPart(name, () => parseFolTerm(text.slice(name), ['x']))
  const { term } = evalFol({ domain: [...A, ...B] })
  return A.map((a): Arrow => [a, term(rule, new Map([['x', a]]))]).filter(
    ([, b]) => ![b].flat(9).some(Number.isNaN),
  )
}

/** Whether the arrows are a function from A to B, with the first reason against it. */
export function judgeFunction(
  A: SetValue[],
  B: SetValue[],
  arrows: Arrow[],
  [name, from, to] = ['f', 'A', 'B'],
): Verdict {
  const images = new Map<string, SetValue[]>(A.map((a) => [imageKey(a), []]))
  const targets = new Set(B.map(imageKey))
  const against = (why: string) => ({ holds: false, why })
  for (const [a, b] of arrows)
    if (!images.get(imageKey(a))?.push(b)) return against(`${show(a)} no está en el dominio ${from}.`)
  const imagesOf = (a: SetValue) => distinct(images.get(imageKey(a))!)
  const lone = A.find((a) => !imagesOf(a).length)
  if (lone !== undefined)
    return against(`${show(lone)} no tiene imagen: no es una función de ${from} en ${to}.`)
  const forked = A.find((a) => imagesOf(a).length > 1)
  if (forked !== undefined) {
    return against(
      `${show(forked)} tiene dos imágenes (${imagesOf(forked).slice(0, 2).map(show).join(' y ')}): no es una función.`,
    )
  }
  const stray = arrows.find(([, b]) => !targets.has(imageKey(b)))
  if (stray) return against(`${name}(${show(stray[0])}) = ${show(stray[1])} no está en el codominio ${to}.`)
  return { holds: true, why: `Cada elemento de ${from} tiene exactamente una imagen en ${to}.` }
}

/** Of a function. */
export function classifyFunction(
  B: SetValue[],
  arrows: Arrow[],
): Record<'injective' | 'surjective', Verdict> {
  const preimages = new Map<string, SetValue>()
  let clash = ''
  for (const [a, b] of arrows) {
    const earlier = preimages.get(imageKey(b))
    if (earlier === undefined) preimages.set(imageKey(b), a)
    else clash ||= `f(${show(earlier)}) = f(${show(a)}) = ${show(b)} con ${show(earlier)} ≠ ${show(a)}.`
  }
  const missed = B.find((b) => !preimages.has(imageKey(b)))
  return {
    injective: { holds: !clash, why: clash || 'Elementos distintos tienen imágenes distintas.' },
    surjective: {
      holds: missed === undefined,
      why:
        missed === undefined
          ? 'Todo elemento de B tiene preimagen.'
          : `${show(missed)} ∈ B no tiene preimagen.`,
    },
  }
}

/** g ∘ f, with g read from its text on the images of f. Throws when it is no function there. */
export function composeFunctions(gText: string, f: Arrow[]): { g: Arrow[]; composed: Arrow[] } {
  const images = distinct(f.map(([, b]) => b))
  const keys = new Set(images.map(imageKey))
  const g = functionFromRule(images, [], gText).filter(([b]) => keys.has(imageKey(b)))
  const { holds, why } = judgeFunction(
    images,
    g.map(([, c]) => c),
    g,
    ['g', 'f(A)', 'su imagen'],
  )
  if (!holds) throw new Error(`Con g, ${why}`)
  const values = new Map(g.map(([b, c]) => [imageKey(b), c]))
  return { g, composed: f.map(([a, b]) => [a, values.get(imageKey(b))!]) }
}
