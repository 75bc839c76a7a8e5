import {
  atLevel,
  type Fragment,
  fragment,
  isList,
  Level,
  mergeKinds,
  numberFragment,
  stringLiteral,
  supported,
  type Translation,
  whole,
} from './fragment.ts'

/** Arithmetic with a vector or a matrix, which Python's lists lack; null for any other operator or operands. */
export function listOperation(name: string, args: Fragment[], context: Translation): Fragment | null {
  const lists = args.filter(isList)
  if (!lists.length || args.some(({ kind }) => kind === 'text')) return null
  const [a, b] = args as [Fragment, Fragment]
  const kind = lists.map((list) => list.kind).reduce(mergeKinds)
  const operate = (left: Fragment, sign: string, right: Fragment) =>
    supported(context, 'opera', [left, fragment(stringLiteral(sign)), right], kind)
  const product = (right: Fragment) =>
    supported(context, 'multiplica', [a, right], a.kind === 'list' || right.kind === 'list' ? 'list' : kind)

  if (name === 'unaryMinus') return operate(numberFragment(0), '-', a)
  if (name === 'pow' && a.kind === 'matrix') return supported(context, 'eleva', [a, whole(b)], 'matrix')
  if (name === 'multiply' && args.every((arg) => isList(arg) || arg.kind === '?')) return product(b)
  if (name === 'divide' && b.kind === 'matrix')
    return product(listOperation('pow', [b, numberFragment(-1)], context)!)
  return BY_ELEMENT[name] ? operate(a, BY_ELEMENT[name], b) : null
}

/** A function of one number, on each entry. */
export function forEachEntry(list: Fragment, of: (entry: Fragment) => Fragment): Fragment {
  const isMatrix = list.kind === 'matrix'
  const item = isMatrix ? forEachEntry(fragment('fila_', 'list'), of) : of(fragment('e_'))
  return fragment(`[${item.text} for ${isMatrix ? 'fila_' : 'e_'} in ${atLevel(list, Level.or)}]`, list.kind)
}

/** The entries of a matrix, row by row; anything else as it is. */
export const entries = (x: Fragment) =>
  x.kind === 'matrix' ? fragment(`[e for fila in ${atLevel(x, Level.or)} for e in fila]`, 'list') : x

const BY_ELEMENT: Partial<Record<string, string>> = {
  add: '+',
  subtract: '-',
  multiply: '*',
  divide: '/',
  mod: '%',
  div: '//',
  dotMultiply: '*',
  dotDivide: '/',
  dotPow: '**',
}
