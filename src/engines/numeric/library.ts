import { type Complex, create, type MathJsInstance, type MathNode } from 'mathjs'
import { ComplexNumber } from '../complex/number.ts'
import { builtinConstantNames, builtinFunctionNames, freeAliases, functionAliases } from '../tree/names.ts'
import { createAngleFunctions } from './library/angle-functions.ts'
import { createOwnFunctions, type Functions } from './library/own-functions.ts'
import { libraryParts } from './library/parts.ts'

const maxElements = 10_000

const operatorNames = (
  'add subtract multiply divide pow unaryMinus unaryPlus factorial mod dotMultiply dotDivide dotPow equal unequal ' +
  'smaller larger smallerEq largerEq and or xor not gamma index matrix range'
).split(' ')

/**
 * The expression library. What an expression can reach is `expressionSurface`; `import`, `config`, `parse` and the
 * like stay for this code alone, and no text can read a property or call a method.
 */
export const mathNumber: MathJsInstance = create(
  Object.fromEntries(libraryParts.map((part, k) => [k, part])),
  {},
)

/** Its own formulas for these lose most of their digits far from 0. */
const { prototype } = (mathNumber as unknown as { Complex: new (re: number, im: number) => Complex }).Complex
for (const name of ['asin', 'acos', 'atan', 'asinh', 'acosh', 'atanh'] as const) {
  Object.defineProperty(prototype, name, {
    value(this: Complex) {
      const found = new ComplexNumber(this.re, this.im)[name]()
      return mathNumber.complex(found.re, found.im)
    },
  })
}

/** Every name that a typed expression can use, with its value. */
export const expressionSurface: Functions = lockSurface()

function lockSurface(): Functions {
  const surface = (mathNumber as unknown as { expression: { mathWithTransform: Functions } }).expression
    .mathWithTransform
  const original: Functions = {}
  for (const name of Object.keys(surface)) {
    Object.defineProperty(original, name, Object.getOwnPropertyDescriptor(surface, name)!)
    const isOffered =
      builtinFunctionNames.has(name) || builtinConstantNames.has(name) || operatorNames.includes(name)
    if (!isOffered) delete surface[name]
  }
  // The nodes of a tree read this setting here. It is no function, so no text can change it.
  define(surface, 'config', () => Object.freeze({ matrix: 'Matrix' }))
  for (const [name, value] of Object.entries({
    ...createOwnFunctions(mathNumber),
    ...createAngleFunctions(mathNumber),
  })) {
    define(surface, name, () => value)
  }
  for (const [alias, name] of [...functionAliases, ...freeAliases])
    define(surface, alias, () => surface[name])
  define(surface, 'index', () => (...places: unknown[]) => {
    if (places.some((place) => typeof place === 'string')) throw new Error('Los índices son números.')
    return original.index!(...places)
  })
  define(surface, 'range', () => (...ends: unknown[]) => {
    const [start = 0, end = 0, step = 1] = ends.map(Number)
    checkSize(Math.abs((end - start) / step))
    return original.range!(...ends)
  })
  for (const name of ['zeros', 'ones', 'identity']) {
    define(surface, name, () => (...sizes: unknown[]) => {
      const sides = sizes.flatMap((size) => (mathNumber.isMatrix(size) ? size.toArray() : size)).map(Number)
      checkSize(sides.length === 1 && name === 'identity' ? sides[0]! ** 2 : sides.reduce((a, b) => a * b, 1))
      return original[name]!(...sizes)
    })
  }
  guardParser()
  return surface
}

function define(target: Functions, name: string, value: () => unknown): void {
  Object.defineProperty(target, name, { get: value, configurable: true, enumerable: true })
}

function checkSize(count: number): void {
  if (!(count <= maxElements)) {
    throw new Error(`La lista o matriz es demasiado grande: admite hasta ${maxElements} elementos.`)
  }
}

/** Every text that becomes a tree passes here, whoever asked for it. */
function guardParser(): void {
  const parser = Object.getOwnPropertyDescriptor(mathNumber, 'parse')!.get as () => MathJsInstance['parse']
  const parse = (text: string) => {
    const tree = parser()(text)
    tree.traverse(refuseProperties)
    return tree
  }
  Object.defineProperty(mathNumber, 'parse', { value: parse, configurable: true, enumerable: true })
}

function refuseProperties(node: MathNode): void {
  const { type, fn } = node as unknown as { type: string; fn?: MathNode | string }
  const isProperty =
    type === 'IndexNode' && (node as unknown as { isObjectProperty(): boolean }).isObjectProperty()
  const isMethod = type === 'FunctionNode' && typeof fn === 'object' && fn.type !== 'SymbolNode'
  if (type === 'ObjectNode' || isProperty || isMethod) {
    throw new Error('No se reconoce esta forma de escribir: una expresión no tiene propiedades ni objetos.')
  }
}
