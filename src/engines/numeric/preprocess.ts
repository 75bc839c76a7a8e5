import { builtinConstantNames, builtinFunctionNames, functionAliases, mostArguments } from './names.ts'
import { readBars } from './preprocess/bars.ts'
import { angleFractionEnd, argumentEnd, operandEnd, operandStart } from './preprocess/operands.ts'
import {
  closeOf,
  closing,
  endsOperand,
  id,
  inParentheses,
  isOp,
  type NameTests,
  nameTests,
  op,
  opening,
  type PreprocessToken,
  splitIdentifiers,
  tokenize,
} from './preprocess/tokens.ts'

/**
 * Turns what a person types (`2 sen x`, `sin^2 x`, `5∠30`, `||x|-1|`, `10 000 000`) into the strict syntax of the
 * expression library. `vars` are never split nor called, `functions` are always called; with `ranges` a colon
 * never divides.
 * Throws an `Error` with a Spanish sentence for what has no single reading.
 */
export function preprocess(
  text: string,
  options: { vars?: string[]; functions?: string[]; ranges?: boolean } = {},
): string {
  const names = nameTests(options)
  const read = splitIdentifiers(tokenize(text, names), names)
  checkBrackets(read)
  let tokens = readPostfixes(readBars(options.ranges ? read : readRatios(read), names), names)
  tokens = readPhasors(readCalls(tokens, names), names)
  checkBrackets(tokens)
  tokens = insertProducts(tokens, names)
  checkCommasAndEmptyGroups(tokens, names)
  checkArguments(tokens, options.functions)
  checkOperators(tokens)
  return tokens.map((token) => token.v).join('')
}

const maxNesting = 100
const tooNested = `Hay demasiados paréntesis anidados: admite hasta ${maxNesting}.`

function checkBrackets(tokens: PreprocessToken[]): void {
  const open: string[] = []
  for (const { t } of tokens) {
    if (t === '(' || t === '[') {
      open.push(t)
      if (open.length > maxNesting) throw new Error(tooNested)
    } else if (t === ')' || t === ']') {
      const opening = open.pop()
      if (!opening) throw new Error(`Sobra un "${t}" de cierre.`)
      if ((opening === '(') !== (t === ')')) throw new Error('Paréntesis y corchetes mal emparejados.')
    }
  }
  if (open.length)
    throw new Error(open.at(-1) === '(' ? 'Falta cerrar un paréntesis.' : 'Falta cerrar un corchete.')
}

/** 6:2 is a division, as schoolbooks write it; in lists, in indexes and for functions of lists the colon makes a range. */
function readRatios(tokens: PreprocessToken[]): PreprocessToken[] {
  if (tokens.some((token) => isOp(token, '?'))) return tokens
  const ranges: boolean[] = [false]
  return tokens.map((token, at) => {
    if (token.t === '[') ranges.push(true)
    else if (token.t === '(') ranges.push(listFunctions.has(tokens[at - 1]?.v ?? ''))
    else if (token.t === ')' || token.t === ']') ranges.pop()
    return isOp(token, ':') && !ranges.at(-1) ? op('/') : token
  })
}

const listFunctions = new Set('sum prod mean median mode std variance max min size'.split(' '))

/** Degrees, percentages, factorials and the raised T of a transpose: each belongs to the operand before it. */
function readPostfixes(tokens: PreprocessToken[], names: NameTests): PreprocessToken[] {
  const result: PreprocessToken[] = []
  const replaceOperand = (make: (operand: PreprocessToken[]) => PreprocessToken[], sign: string) => {
    const start = operandStart(result, names)
    if (start === result.length) throw new Error(`Falta un valor antes de «${sign}».`)
    result.push(...make(result.splice(start)))
  }
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at] as PreprocessToken
    const next = tokens[at + 1]
    if (isOp(token, '°')) {
      replaceOperand((operand) => [opening, ...operand, op('*'), id('tvDeg'), closing], '°')
    } else if (isOp(token, '%')) {
      if (next && ('(['.includes(next.t) || next.t === 'num' || next.t === 'id')) {
        throw new Error(
          'El signo «%» es «por ciento»: escribe 50%*x para el producto, o a mod b para el resto.',
        )
      }
      replaceOperand((operand) => [opening, ...operand, op('/'), { t: 'num', v: '100' }, closing], '%')
    } else if (isOp(token, '!') && isOp(next, '!')) {
      throw new Error(
        'No se calcula el doble factorial «!!»: para el factorial de un factorial escribe (n!)!.',
      )
    } else if (isOp(token, '^') && isTransposeMark(tokens, at, names)) {
      replaceOperand((operand) => [id('transpose'), opening, ...operand, closing], 'ᵀ')
      at += next?.t === '(' ? 3 : 1
    } else {
      result.push(token)
    }
  }
  return result
}

function isTransposeMark(tokens: PreprocessToken[], at: number, { vars }: NameTests): boolean {
  const mark = tokens[at + 1]?.t === '(' && tokens[at + 3]?.t === ')' ? tokens[at + 2] : tokens[at + 1]
  return mark?.t === 'id' && mark.v === 'T' && !vars.has('T')
}

/** Writes the parentheses of calls: `sin x`, `sin^2 x`, `sin^-1 x`, `log_2 8`. */
function readCalls(tokens: PreprocessToken[], names: NameTests): PreprocessToken[] {
  const result = [...tokens]
  let nested = 0
  for (let at = result.length - 1; at >= 0; at--) {
    const token = result[at] as PreprocessToken
    const next = result[at + 1]
    nested = token.t === 'id' && names.isFunc(token.v) ? nested + 1 : 0
    if (nested > maxNesting) throw new Error(tooNested)
    if (token.t !== 'id' || !next) continue
    const base = /^log_(\d+|[a-z])$/.exec(token.v)?.[1]
    if (base && !names.vars.has(token.v) && !names.isFunc(token.v)) {
      const end = next.t === '(' ? closeOf(result, at + 1) + 1 : argumentEnd(result, at + 1, names)
      const argument = inParentheses(result.slice(at + 1, end))
      const second: PreprocessToken[] = [
        { t: ',', v: ',' },
        { t: /\d/.test(base) ? 'num' : 'id', v: base },
      ]
      result.splice(at, end - at, id('log'), ...argument.slice(0, -1), ...second, closing)
    } else if (names.isFunc(token.v) && next.t !== '(') {
      if (isOp(next, '^')) readPowerOfCall(result, at, names)
      else if (next.t === 'num' || next.t === 'id' || next.t === '[' || next.t === 'str' || isOp(next, '-')) {
        const isRoot = /^(?:sqrt|cbrt)$/.test(functionAliases.get(token.v) ?? token.v)
        const end = isRoot ? operandEnd(result, at + 1, names, false) : argumentEnd(result, at + 1, names)
        if (end > at + 1) result.splice(at + 1, end - at - 1, ...inParentheses(result.slice(at + 1, end)))
      }
    }
  }
  return result
}

function readPowerOfCall(tokens: PreprocessToken[], at: number, names: NameTests): void {
  const exponentEnd = operandEnd(tokens, at + 2, names, false)
  if (exponentEnd === at + 2) return
  const end =
    tokens[exponentEnd]?.t === '('
      ? closeOf(tokens, exponentEnd) + 1
      : argumentEnd(tokens, exponentEnd, names)
  if (end === exponentEnd) return
  const exponent = tokens.slice(at + 2, exponentEnd)
  const argument = inParentheses(tokens.slice(exponentEnd, end))
  const typed = (tokens[at] as PreprocessToken).v
  const name = functionAliases.get(typed) ?? typed
  const isInverse = /^(-1|\(-1\))$/.test(exponent.map((token) => token.v).join(''))
  const call =
    isInverse && builtinFunctionNames.has(`a${name}`)
      ? [id(`a${name}`), ...argument]
      : [opening, id(typed), ...argument, closing, op('^'), ...exponent]
  const isRaised = isOp(tokens[end], '^') || isOp(tokens[end], '!')
  tokens.splice(at, end - at, ...(isRaised ? inParentheses(call) : call))
}

/** `r∠θ` becomes tvPolar(r,θ). The angle may be a fraction: of pi, or one that came from a formula field. */
function readPhasors(tokens: PreprocessToken[], names: NameTests): PreprocessToken[] {
  const result: PreprocessToken[] = []
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at] as PreprocessToken
    if (!isOp(token, '∠')) {
      result.push(token)
      continue
    }
    const start = operandStart(result, names)
    let end = operandEnd(tokens, at + 1, names, true)
    if (start === result.length || end === at + 1) {
      throw new Error('Fasor incompleto: usa la forma r∠θ (p. ej. 5∠30).')
    }
    while (tokens[end]?.t === 'id' && !names.isFunc(tokens[end]?.v ?? ''))
      end = operandEnd(tokens, end, names, true)
    if (tokens[end - 1]?.t === ')' && isOp(tokens[end], '/') && tokens[end + 1]?.t === '(') {
      const after = closeOf(tokens, end + 1) + 1
      if (!isOp(tokens[after], '∠')) end = after
    }
    end = angleFractionEnd(tokens, at + 1, end)
    const radius = result.splice(start)
    result.push(id('tvPolar'), opening, ...radius, { t: ',', v: ',' }, ...tokens.slice(at + 1, end), closing)
    at = end - 1
  }
  return result
}

function insertProducts(tokens: PreprocessToken[], names: NameTests): PreprocessToken[] {
  const result: PreprocessToken[] = []
  tokens.forEach((token, at) => {
    const before = result.at(-1)
    if (before?.t === 'num' && token.t === 'num') {
      throw new Error(
        `«${before.v} ${token.v}»: dos números separados por un espacio. Para multiplicar usa ×; para los miles agrupa de a tres cifras (10 000 000) o escríbelos juntos.`,
      )
    }
    if (before && endsOperand(before) && !(before.t === 'id' && names.isFunc(before.v))) {
      // An unknown name before a parenthesis stays a call, so that the message speaks of a function.
      const isCall = token.t === '(' && before.t === 'id' && !isValueName(before.v, names)
      const isMatrix =
        token.t === '[' && (before.t === 'num' || before.t === ')' || tokens[at + 1]?.t === '[')
      if (
        token.t === 'num' ||
        token.t === 'id' ||
        token.t === 'str' ||
        (token.t === '(' && !isCall) ||
        isMatrix
      ) {
        result.push(op('*'))
      }
    }
    result.push(token)
  })
  return result
}

const isValueName = (name: string, { vars }: NameTests) => vars.has(name) || builtinConstantNames.has(name)

function checkCommasAndEmptyGroups(tokens: PreprocessToken[], names: NameTests): void {
  const listed: boolean[] = [false]
  tokens.forEach(({ t }, at) => {
    const before = tokens[at - 1]
    if (t === '(' && tokens[at + 1]?.t === ')' && !(before?.t === 'id' && names.isFunc(before.v))) {
      throw new Error('Hay paréntesis vacíos: falta un valor.')
    }
    if (t === '(' || t === '[') listed.push(t === '[' || before?.t === 'id')
    else if (t === ')' || t === ']') listed.pop()
    else if (t === ',' && !listed.at(-1)) {
      throw new Error(
        'La coma separa argumentos: escribe los decimales con punto (3.5) y los vectores entre corchetes ([1, 2]).',
      )
    }
  })
}

/** An argument too many is most often a decimal comma: ln(2,5) is neither ln 2 nor, for certain, ln 2.5. */
function checkArguments(tokens: PreprocessToken[], own: string[] = []): void {
  const calls: { name: string; start: number; count: number }[] = []
  tokens.forEach(({ t }, at) => {
    const before = tokens[at - 1]
    if (t === '(' || t === '[') {
      calls.push({ name: t === '(' && before?.t === 'id' ? before.v : '', start: at + 1, count: 1 })
    } else if (t === ',') calls.at(-1)!.count++
    else if (t === ')' || t === ']') {
      const { name, start, count } = calls.pop()!
      const most = mostArguments.get(functionAliases.get(name) ?? name)
      if (!most || count === 1 || own.includes(name)) return
      const hint = 'La coma separa argumentos: escribe los decimales con punto (3.5).'
      if (count > most)
        throw new Error(`«${name}» lleva ${most > 1 ? 'dos argumentos' : 'un solo argumento'}. ${hint}`)
      // Nobody rounds a whole number to some decimals.
      const written = name === 'round' && tokens.slice(start, at).map(({ v }) => v)
      if (written && /^-?\d+,\d+$/.test(written.join(''))) throw new Error(hint)
    }
  })
}

/** Says which operator lacks a value; the parser would only give a place in the rewritten text. */
function checkOperators(tokens: PreprocessToken[]): void {
  tokens.forEach((token, at) => {
    if (token.t !== 'op' || '!:'.includes(token.v)) return
    const before = tokens[at - 1]
    const after = tokens[at + 1]
    const isPrefix = '+-'.includes(token.v) || token.v === ' not '
    if (!isPrefix && (!before || !endsOperand(before))) {
      throw new Error(`Falta un valor antes de «${token.v.trim()}».`)
    }
    if (after && ')],'.includes(after.t)) throw new Error(`Falta un valor después de «${token.v.trim()}».`)
  })
}
