/*
 * Turns formula texts into closures that compute a value from a Scope, so a line in a loop is
 * parsed once and run many times. The exported functions parse the text and hand the tree to
 * compile, which builds a closure per node out of those of its children. Problems visible in the
 * text fail while compiling; missing values and undefined functions fail when the closure runs,
 * because earlier lines may still supply them. Assignments write to the scope's own variables, and
 * ownedList makes sure that an element is only stored into a list no other variable shares.
 */
import { checkDivisors } from '../../../domain/quantities/language/typed-text.ts'
import { makeQuantity, numberQuantity, Quantity } from '../../../domain/quantities/quantity.ts'
import { parseUnit } from '../../../domain/quantities/units/unit.ts'
import { convertQuantity } from '../../../domain/quantities/units-engine.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { degreeIn, doubles } from '../../../engines/numeric/line/arithmetic.ts'
import {
  blockedFunctionNames,
  builtinConstantNames,
  builtinFunctionNames,
  withGreekSigns,
} from '../../../engines/tree/names.ts'
import type { Guess } from '../../../engines/tree/number-marks.ts'
import { copyList, readElement, writeElement } from './elements.ts'
import { fail, GIVES_NOTHING } from './errors.ts'
import { type Expression, type ExpressionOf, parseExpression, withoutGroups } from './expression.ts'
import { DEGREE } from './from-tree.ts'
import {
  checkParameterName,
  checkVariableName,
  isReservedName,
  type KnownNames,
  nearestName,
  OWN_FUNCTIONS,
  withVariables,
} from './names.ts'
import {
  builtinNamed,
  checkCells,
  countSteps,
  IS_A_FUNCTION,
  isTrue,
  joinTexts,
  operatorNamed,
} from './operations.ts'
import { type Assignment, parseTextTemplate } from './scanning.ts'
import { Scope } from './scope.ts'
import { describeValue, isTable, type Value } from './values.ts'

/** A formula ready to be computed many times. */
export type Code = (scope: Scope) => Value

/**
 * The same options go down the whole tree. The angle unit is built into the closures, so a change
 * of angle needs a new compilation.
 */
export interface CompilerOptions {
  names: KnownNames
  angle: AngleUnit
  /** The functions made of blocks: they alone take named arguments. */
  blockFunctions?: ReadonlySet<string>
  /** Takes what is to be told of the numbers. */
  guesses?: Guess[]
}

/** Compiles a formula; what cannot be read fails here, and what has no value when it is computed. */
export function compileText(text: string, options: CompilerOptions): Code {
  const code = compile(parseExpression(text, options.names, options), options)
  // The check is made on the finished value; compile itself does not apply it between inner nodes.
  return (scope) => settled(code(scope))
}

function settled(value: Value): Value {
  // Number.isNaN converts nothing, so texts, lists and quantities pass through as they are.
  if (typeof value === 'function') fail(IS_A_FUNCTION)
  return Number.isNaN(value) ? fail('Resultado indefinido (NaN).') : value
}

/** Compiles a renglón that stores nothing. It may call a function that only shows something, and then it gives nothing. */
export function compileLine(text: string, options: CompilerOptions): (scope: Scope) => Value | undefined {
  // Outer parentheses are removed first, so that «(f(2))» still counts as a call and may give
  // nothing.
  const node = withoutGroups(parseExpression(text, options.names, options))
  return node.kind === 'call' && options.names.functions.includes(node.name)
    ? compileOwnCall(node, options, () => undefined)
    : compileText(text, options)
}

/** Compiles "target := value". Its code stores, and gives what it stored. */
export function compileAssignment(
  { target, expr, name, params, index }: Assignment,
  options: CompilerOptions,
): Code {
  if (!target) fail('Falta el nombre de la variable antes de «:=».')
  // An empty pair of brackets, as in «v[] := 3», gives an index list of length 0 and is refused
  // together with targets that have no name.
  if (!name || index?.length === 0) {
    fail('Solo se puede guardar en una variable (x := 3) o en un elemento (v[i] := 3, A[i, j] := 3).')
  }
  if (!expr) fail(`Falta el valor después de «${target} :=».`)
  if (params) return compileDefinition(name, params, expr, options)
  checkVariableName(name)
  const code = compile(parseExpression(expr, options.names, options), options)
  if (!index) {
    return (scope) => {
      let value = settled(code(scope))
      // Without this copy, w := v would leave both names on one list that v may change in place.
      // After v[1] := 5 and w := v, a later v[1] := 9 must leave w[1] at 5.
      if (Array.isArray(value) && [...scope.owned.values()].includes(value)) value = copyList(value)
      scope.own.set(name, value)
      return value
    }
  }
  const indices = index.map((text) => compileText(text, options))
  return (scope) => {
    // The indices are computed first, then the value, and only then is the list fetched. If either
    // computation fails, the variable has not been created or replaced.
    const places = indices.map((place) => place(scope))
    const value = settled(code(scope))
    writeElement(name, ownedList(name, scope), places, value)
    return value
  }
}

/**
 * Gives a list that may be changed in place, copying on the first write and reusing the copy
 * afterwards. A name without a value starts as an empty list, and a number 7 becomes [7].
 */
function ownedList(name: string, scope: Scope): Value[] {
  const current = scope.get(name) ?? []
  // Ownership holds only while the variable still points to that very list. After v := another
  // value the identity differs, and the next element write makes a new copy.
  if (scope.owned.get(name) === current) return current as Value[]
  if (typeof current !== 'number' && !Array.isArray(current)) fail(`«${name}» no es una matriz ni un vector.`)
  const list = Array.isArray(current) ? copyList(current) : [current]
  scope.own.set(name, list)
  scope.owned.set(name, list)
  return list
}

function compileDefinition(name: string, params: string[], expr: string, options: CompilerOptions): Code {
  if (isReservedName(name)) fail(`«${name}» es un nombre reservado: elige otro nombre.`)
  params.forEach(checkParameterName)
  if (new Set(params).size < params.length) fail(`Un parámetro de «${name}» está dos veces.`)
  // The parameters join the known names, so that one called like a built-in constant is read as
  // the argument.
  const body = compileText(expr, { ...options, names: withVariables(options.names, params) })
  // Running the definition only stores a function. Its body was compiled once and runs at each
  // call in a new scope whose parent is the defining one, so the arguments do not overwrite
  // variables outside.
  return (scope) => {
    const defined = (args: Value[]) => {
      if (args.length !== params.length) {
        fail(`${args.length < params.length ? 'Faltan' : 'Demasiados'} argumentos para ${name}.`)
      }
      const inner = new Scope(scope.run, scope)
      for (const [k, param] of params.entries()) inner.own.set(param, args[k]!)
      return scope.run.guardCall(body, inner)
    }
    scope.own.set(name, defined)
    return defined
  }
}

/**
 * Code outside the returned arrow functions runs once, while compiling; code inside them runs at
 * each computation. Moving a check from one side to the other changes when its error appears.
 */
function compile(node: Expression, options: CompilerOptions): Code {
  const sub = (child: Expression) => compile(child, options)
  switch (node.kind) {
    case 'number':
    case 'logical':
      return () => node.value
    case 'text': {
      // Literal pieces give themselves, and each formula in braces is a full compileText, so a
      // function or NaN fails there before the pieces are joined.
      const parts = parseTextTemplate(node.value).map((part) =>
        'lit' in part ? () => part.lit : compileText(part.expr, options),
      )
      return (scope) => joinTexts(parts.map((part) => part(scope)))
    }
    case 'quantity': {
      checkDivisors(node.unit)
      // A unit without a number counts as one of it. A quantity whose units cancel is handed on as
      // a plain number.
      const quantity = makeQuantity(node.amount ?? 1, node.unit)
      return () => (quantity.dimensionless ? quantity.si : quantity)
    }
    case 'name':
      return compileName(node.name, options)
    case 'group':
      return sub(node.inside)
    case 'operator': {
      const [a, b] = node.args.map(sub) as [Code, Code?]
      const operator = operatorNamed(node.name)
      if (!b) return (scope) => operator(a(scope))
      // The right side is computed only if the left does not settle the answer: with n = 0, «n ≠ 0
      // y 10/n > 1» does not reach the division.
      if (node.name === 'and') return (scope) => isTrue(a(scope)) && isTrue(b(scope))
      if (node.name === 'or') return (scope) => isTrue(a(scope)) || isTrue(b(scope))
      return (scope) => operator(a(scope), b(scope))
    }
    case 'chain': {
      const [args, relations] = [node.args.map(sub), node.relations.map(operatorNamed)]
      // Each operand is computed at most once and serves as the right side of one relation and the
      // left of the next. For 1 < x < 5 with x = 7, the pairs are 1 < 7, which holds, and 7 < 5,
      // which does not. With x = 0 the first pair fails and the 5 is not computed.
      return (scope) => {
        let right = args[0]!(scope)
        return relations.every((holds, k) => {
          const left = right
          right = args[k + 1]!(scope)
          return holds(left, right)
        })
      }
    }
    case 'call':
      return compileCall(node, options)
    case 'named':
      // Named arguments of block functions are taken out in compileOwnCall before they get here;
      // one that arrives is in a place that does not admit it.
      return fail(
        `«${node.name} = …» es un argumento con nombre, y solo lo admiten las funciones hechas con bloques (un programa o una tarjeta «función»). Aquí escribe solo el valor, en su sitio.`,
      )
    case 'element':
      return compileElement(node, options)
    case 'list': {
      const items = node.args.map(sub)
      return (scope) => makeList(items.map((item) => item(scope)))
    }
    case 'range': {
      const ends = [node.start, node.end, node.step ?? ({ kind: 'number', value: 1 } as const)].map(sub)
      return (scope) => {
        const values = ends.map((end) => end(scope))
        const [start, end, step] = values as [number, number, number]
        // Number.isFinite is false for anything but a number, so this also turns away texts, lists
        // and quantities.
        if (!values.every(Number.isFinite) || !step)
          fail('Un rango a:b o a:paso:b va de un número a otro, con un paso que no sea 0.')
        const length = countSteps(start, end, step)
        // The size is checked before the array is created, so a huge range fails without using the
        // memory.
        checkCells(length)
        // Each item is worked out from the start instead of from the one before, so rounding
        // errors do not pile up: with start 0 and step 0.5, item k = 3 is 0 + 3 × 0.5 = 1.5.
        return Array.from({ length }, (_, k) => start + k * step)
      }
    }
    case 'choice': {
      const [condition, yes, no] = [sub(node.condition), sub(node.yes), sub(node.no)]
      // Both branches are compiled but only the chosen one is computed, which lets a function that
      // calls itself come to an end.
      return (scope) => (isTrue(condition(scope)) ? yes(scope) : no(scope))
    }
    case 'conversion': {
      // The parsed unit is dropped; the call is there so that a unit it refuses fails now and not
      // in the middle of a run. The words in the pattern are modes of conversion, not units, and
      // skip it.
      if (!/^(?:si|(?:si)?base|auto|natural)$/i.test(node.unit)) parseUnit(node.unit)
      checkDivisors(node.unit)
      const inside = sub(node.inside)
      return (scope) => {
        const value = inside(scope)
        // A plain number is wrapped as a quantity first, so it can go through the same conversion.
        const quantity = typeof value === 'number' ? numberQuantity(value) : value
        if (!(quantity instanceof Quantity))
          fail(`Solo se convierte una magnitud; ${describeValue(value)} no lo es.`)
        return convertQuantity(quantity, node.unit)
      }
    }
  }
}

function compileName(name: string, { angle, names }: CompilerOptions): Code {
  if (name === DEGREE) return () => degreeIn[angle]
  // In a program that counts with i, an i without a value is a forgotten start and not the imaginary unit.
  const isOwn = names.vars.includes(name)
  const written = withGreekSigns(name)
  const constant = !isOwn && builtinConstantNames.has(name) ? (doubles.constant(name) as Value) : undefined
  // The message is prepared while compiling but only thrown if the name still has no value when it
  // is needed.
  const missing = isOwn
    ? `«${written}» todavía no tiene valor: dáselo antes, por ejemplo con ${written} := 0.`
    : builtinNamed(name, angle) && name.length > 2
      ? `«${name}» es una función: escribe ${name}(…).`
      : `La variable «${written}» no está definida. ${adviceFor(written, names.vars)}`
  // A variable in scope wins over a built-in constant, and a constant over the library. The ??
  // operator moves on only for a missing value, so a variable holding 0 or false is used.
  return (scope) => scope.get(name) ?? constant ?? scope.run.libraryValue(name) ?? fail(missing)
}

function adviceFor(name: string, known: readonly string[]): string {
  const meant = nearestName(name, known)
  if (meant) return `¿Querías escribir «${meant}»?`
  // The hint about quotes needs a name of three letters or more: «rojo» may well be a text without
  // its quotes, «x» hardly.
  const quoted = name.length > 2 ? ` o, si es un texto, escríbelo entre comillas: "${name}"` : ''
  return `Defínela con ${name} := valor${quoted}.`
}

function compileCall(node: ExpressionOf<'call'>, options: CompilerOptions): Code {
  const { name, args } = node
  if (blockedFunctionNames.has(name)) fail(`La función «${name}» no está disponible en la calculadora.`)
  // A function of the program or the library takes precedence over a built-in one with the same
  // name.
  const builtin = options.names.functions.includes(name) ? null : builtinNamed(name, options.angle)
  if (builtin) {
    const codes = args.map((arg) => compile(arg, options))
    return (scope) => {
      const values: Value[] = []
      for (const code of codes) values.push(code(scope))
      return builtin(...values)
    }
  }
  // Here the call stands inside a formula that needs its value, so a function that gives nothing
  // is an error, unlike in compileLine.
  return compileOwnCall(node, options, () => fail(`«${name}» ${GIVES_NOTHING}`))
}

/** The call of a function that the program or the library defines; `otherwise` stands in for a value that it does not give. */
function compileOwnCall<Otherwise>(
  { name, args }: ExpressionOf<'call'>,
  options: CompilerOptions,
  otherwise: () => Otherwise,
): (scope: Scope) => Value | Otherwise {
  const takesNames = options.blockFunctions?.has(name)
  const positional: Code[] = []
  const named = new Map<string, Code>()
  for (const arg of args) {
    // When the function takes no names, a named argument falls to the last branch, where compile
    // refuses it with its own message.
    if (arg.kind === 'named' && takesNames) {
      if (named.has(arg.name)) fail(`«${arg.name}» está dos veces en la llamada a «${name}».`)
      named.set(arg.name, compile(arg.inside, options))
    } else if (named.size) {
      fail(
        `En «${name}» los argumentos sin nombre van antes que los que llevan nombre (como en Python): f(1, 2, paso = 0.5).`,
      )
    } else positional.push(compile(arg, options))
  }
  const meant = nearestName(name, [...options.names.functions, ...OWN_FUNCTIONS, ...builtinFunctionNames])
  const missing = `La función «${name}» no está definida. ${meant ? `¿Querías escribir «${meant}»?` : `Defínela con ${name}(x) := …`}`
  return (scope) => {
    // The function is looked up at each call, so it may be defined by a line that runs after this
    // one was compiled.
    const called = scope.get(name) ?? scope.run.libraryValue(name)
    if (typeof called !== 'function') fail(missing)
    const values: Value[] = []
    for (const arg of positional) values.push(arg(scope))
    // Functions called without names receive undefined instead of an empty map. Only a missing
    // result leads to otherwise; 0 and false are valid results.
    return called(values, named.size ? valuesOf(named, scope) : undefined) ?? otherwise()
  }
}

const valuesOf = (named: Map<string, Code>, scope: Scope) =>
  new Map([...named].map(([name, arg]) => [name, arg(scope)]))

function compileElement({ inside, args }: ExpressionOf<'element'>, options: CompilerOptions): Code {
  const name = inside.kind === 'name' ? inside.name : 'Esto'
  const from = compile(inside, options)
  const places = args.map((arg, k) => {
    const place = compile(arg, options)
    // Searches the whole index expression for the name end. Indices without it keep their plain
    // closure and need no extra scope.
    if (!JSON.stringify(arg).includes('"name":"end"')) return place
    return (scope: Scope, list: Value) => {
      // In a matrix, end is the number of rows for the first index and the length of the first row
      // for the second: in one of 2 × 3, A[end, end] reads A[2, 3].
      const sized = k && isTable(list) ? list[0]! : list
      const inner = new Scope(scope.run, scope)
      inner.own.set('end', Array.isArray(sized) || typeof sized === 'string' ? sized.length : 1)
      return place(inner)
    }
  })
  return (scope) => {
    // The list is computed once and then shared by the indices and the read, so end measures the
    // same list that is read.
    const list = from(scope)
    return readElement(
      name,
      list,
      places.map((place) => place(scope, list)),
    )
  }
}

/** A vector, or a matrix when its items are rows. */
function makeList(items: Value[]): Value[] {
  if (items.some((item) => typeof item === 'function')) fail(IS_A_FUNCTION)
  if (!items.some(Array.isArray)) return items
  const width = (items[0] as Value[]).length
  // If the first item is not a row, width is undefined, but the Array.isArray test fails on that
  // item before it matters. Rows that are matrices themselves are refused, which keeps lists to
  // two levels.
  if (!items.every((row) => Array.isArray(row) && row.length === width && !isTable(row))) {
    fail('Una matriz se escribe por filas, todas con el mismo número de elementos: [[1, 2], [3, 4]].')
  }
  checkCells(items.length * width)
  // The rows may be lists held by variables, as in [u, v]; copying them keeps a later write to the
  // matrix from changing u.
  return copyList(items)
}
