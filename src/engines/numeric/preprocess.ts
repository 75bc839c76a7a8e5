import { builtinConstantNames, functionAliases, mostArguments } from '../tree/names.ts'
import { readBars } from '../typed/bars.ts'
import { maxNesting, readCalls, tooNested } from '../typed/calls.ts'
import type { CommaRules } from '../typed/commas.ts'
import { angleFractionEnd, operandEnd, operandStart } from '../typed/operands.ts'
import {
  closeOf,
  closing,
  endsOperand,
  id,
  isOp,
  joinDecimals,
  joinMinutes,
  type NameTests,
  nameTests,
  op,
  opening,
  splitIdentifiers,
  type Token,
  tokenize,
} from '../typed/tokens.ts'

/**
 * Turns what a person types (`2 sen x`, `sin^2 x`, `5∠30`, `||x|-1|`, `10 000 000`) into the strict syntax of the
 * expression library. `vars` are never split nor called, `functions` are always called; with `ranges` a colon
 * never divides.
 * Throws an `Error` with a Spanish sentence for what has no single reading.
 */
export function preprocess(
  text: string,
  options: { vars?: string[]; functions?: string[]; ranges?: boolean; takes?: CommaRules['takes'] } = {},
): string {
  const names = nameTests(options)
  const isFunc = (name: string) => !isValueName(name, names)
  const typed = joinMinutes(splitIdentifiers(tokenize(text, names), names))
  const read = joinDecimals(typed, { isFunc, takes: options.takes }).map(checkedSign)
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

function checkBrackets(tokens: Token[]): void {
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
function readRatios(tokens: Token[]): Token[] {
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
function readPostfixes(tokens: Token[], names: NameTests): Token[] {
  const result: Token[] = []
  const replaceOperand = (make: (operand: Token[]) => Token[], sign: string) => {
    const start = operandStart(result, names)
    if (start === result.length) throw new Error(`Falta un valor antes de «${sign}».`)
    result.push(...make(result.splice(start)))
  }
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at] as Token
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

function isTransposeMark(tokens: Token[], at: number, { vars }: NameTests): boolean {
  const mark = tokens[at + 1]?.t === '(' && tokens[at + 3]?.t === ')' ? tokens[at + 2] : tokens[at + 1]
  return mark?.t === 'id' && mark.v === 'T' && !vars.has('T')
}

/** `r∠θ` becomes tvPolar(r,θ). The angle may be a fraction: of pi, or one that came from a formula field. */
function readPhasors(tokens: Token[], names: NameTests): Token[] {
  const result: Token[] = []
  for (let at = 0; at < tokens.length; at++) {
    const token = tokens[at] as Token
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

function insertProducts(tokens: Token[], names: NameTests): Token[] {
  const result: Token[] = []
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

function checkCommasAndEmptyGroups(tokens: Token[], names: NameTests): void {
  const listed: boolean[] = [false]
  tokens.forEach(({ t }, at) => {
    const before = tokens[at - 1]
    if (t === '(' && tokens[at + 1]?.t === ')' && !(before?.t === 'id' && names.isFunc(before.v))) {
      throw new Error('Hay paréntesis vacíos: falta un valor.')
    }
    if (t === '(' || t === '[') listed.push(t === '[' || before?.t === 'id')
    else if (t === ')' || t === ']') listed.pop()
    else if (t === ',' && !listed.at(-1)) {
      throw new Error('Aquí va un solo valor. Un vector se escribe entre corchetes: [1, 2].')
    }
  })
}

function checkArguments(tokens: Token[], own: string[] = []): void {
  const calls: { name: string; count: number }[] = []
  tokens.forEach(({ t }, at) => {
    const before = tokens[at - 1]
    if (t === '(' || t === '[')
      calls.push({ name: t === '(' && before?.t === 'id' ? before.v : '', count: 1 })
    else if (t === ',') calls.at(-1)!.count++
    else if (t === ')' || t === ']') {
      const { name, count } = calls.pop()!
      const most = mostArguments.get(functionAliases.get(name) ?? name)
      if (!most || count <= most || own.includes(name)) return
      throw new Error(`«${name}» lleva ${most > 1 ? 'dos argumentos' : 'un solo argumento'}.`)
    }
  })
}

/** Says which operator lacks a value; the parser would only give a place in the rewritten text. */
function checkOperators(tokens: Token[]): void {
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

/** Refuses the signs that belong to no expression. */
function checkedSign(token: Token): Token {
  const { t, v: sign } = token
  if (t !== 'op' || SIGNS.has(sign.trim())) return sign === ':=' ? op('=') : token
  if (sign === '"') throw new Error('Falta cerrar las comillas.')
  if (sign === "'") {
    throw new Error(
      'La prima (′) no tiene aquí valor numérico: una derivada se calcula en el CAS o con d/dx, y una ecuación como y″ + y = 0, en Ecuaciones diferenciales.',
    )
  }
  if (sign === '±' || sign === '∓') {
    throw new Error(`El signo «${sign}» da dos valores: calcula por separado el caso + y el caso −.`)
  }
  if (sign === '∇') {
    throw new Error(
      'El gradiente, la divergencia, el rotacional y el laplaciano se calculan en el CAS (∇(f), ∇·(P, Q, R), ∇×(P, Q, R), ∇²(f)) o en la app Cálculo vectorial.',
    )
  }
  throw new Error(`No se reconoce el carácter «${sign}».`)
}

const SIGNS = new Set([...'+-*/^!%°∠|<>=?:;', ...'== != <= >= .* ./ .^ := mod and or xor not'.split(' ')])
