import { partsOf, type Tree, ungrouped } from './tree.ts'

/**
 * Whether `f(x) = …`, or `a = …` without `params`, says what the name is; else it is an equation. := always defines.
 *
 * It defines f, unless it says 0 or f stands on both sides. Where f `isThere` already, only a new formula in x defines it
 * again: a number, x itself and what calls a function that is there make an equation.
 */
export function isDefinition(
  { name, params }: { name: string; params: readonly string[] },
  body: Tree,
  isThere: (name: string) => boolean,
): boolean {
  const value = ungrouped(body)
  const called = namesIn(value, 'call')
  const names = [...namesIn(value, 'name'), ...called]
  if (names.includes(name)) return false
  if (!params.length) return true
  if (value.kind === 'number' && Number(value.digits) === 0) return false
  const isNew =
    value.kind !== 'name' && params.some((param) => names.includes(param)) && !called.some(isThere)
  return isNew || !isThere(name)
}

/** The names of one kind in a tree; the f of f′(x), too. */
const namesIn = (tree: Tree, kind: 'name' | 'call'): string[] => [
  ...(tree.kind === kind ? [tree.name.replace(/'+$/, '')] : []),
  ...partsOf(tree).flatMap((part) => namesIn(part, kind)),
]
