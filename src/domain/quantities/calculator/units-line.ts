import type { AngleUnit } from '../../../engines/engine.ts'
import type { Notation } from '../../../engines/text/write-number.ts'
import { findConstant } from '../constants.ts'
import { convertTo } from '../convert.ts'
import { evaluateQuantity, isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, type UnitInPlace, type UnitsNode } from '../language/parser.ts'
import { makeQuantity, numberQuantity, onScale, type Quantity } from '../quantity.ts'
import { findUnit } from '../units/unit.ts'
import { evaluateUnits, splitConversion } from '../units-engine.ts'
import { variablesIn } from './readings.ts'
import { unitsReuseLatex } from './units-latex.ts'

export type UnitsLineResult = UnitsLineAnswer | { ok: false; error: string }

interface UnitsLineAnswer {
  ok: true
  text: string
  latex: string
  value: number
  si: string | null
  siLatex: string | null
  dimension: string
  formula: string
  notes: readonly string[]
  /** What is kept as the last answer: a number, a blank and a unit. */
  unitAns: string
  /** LaTeX that puts the result back into a formula field. */
  reuse: string
  /** The variables that counted. */
  usedVars: string[]
  /** Those of them that stand where a unit of their name could. */
  hiddenUnits: string[]
  /** Measures of this line's kind as numbers of one unit, their letters read as here. */
  inOneUnit(measures: readonly string[]): number[]
}

export interface UnitsLineOptions {
  vars?: Readonly<Record<string, Quantity>>
  /** How the letters may be read that are a variable and a unit: the first way that makes sense holds. */
  readings?: readonly UnitInPlace[]
  /** The unit of angles that are plain numbers. */
  angle?: AngleUnit
  digits?: number
  notation?: Notation
}

/** The calculator's variables as quantities. `getValue` gives a variable's number, or null when it has none. */
export function bindUnitVariables(
  names: readonly string[],
  getValue: (name: string) => number | null,
  unitAns: string | null = null,
): { vars: Record<string, Quantity>; error?: string } {
  const vars: Record<string, Quantity> = {}
  for (const name of names) {
    const answer = name === 'ans' && unitAns ? readAnswer(unitAns) : null
    const value = answer ? 0 : getValue(name)
    if (value === null || !Number.isFinite(value)) {
      return { vars, error: `La variable «${name}» no es un número real: no se puede usar con unidades.` }
    }
    vars[name] = answer ?? numberQuantity(value)
  }
  return { vars }
}

/** Computes a line that `classifyUnitsLine` took for one with units. Never throws. */
export function evaluateUnitsLine(text: string, options: UnitsLineOptions = {}): UnitsLineResult {
  const { vars = {}, readings = [], ...format } = options
  const [expr, target] = splitConversion(text)
  if (Object.hasOwn(vars, 'a') && /^\s+a\s/.test(text.slice(text.indexOf(expr) + expr.length)))
    return { ok: false, error: 'Aquí «a» es tu variable: para convertir unidades escribe «en».' }
  const line = target ? `${expr} → ${target}` : expr
  const [first = { ok: false, error: '' }, ...others] = (readings.length ? readings : [undefined]).map(
    (isUnitInPlace) => evaluateReading(line, { ...format, vars, isUnitInPlace }),
  )
  return first.ok ? first : (others.find(({ ok }) => ok) ?? first)
}

function evaluateReading(line: string, options: ReadingOptions): UnitsLineResult {
  const { vars, isUnitInPlace, angle, digits = 10, notation = 'auto' } = options
  const letter = undefinedLetter(line, vars, isUnitInPlace)
  if (letter) {
    return {
      ok: false,
      error: `La variable «${letter}» no está definida. Si es la unidad, escribe 1 ${letter}.`,
    }
  }
  const result = evaluateUnits(line, {
    vars: { tau: numberQuantity(2 * Math.PI), ...vars },
    isUnitInPlace,
    angle,
    digits,
    notation,
  })
  if (result.kind === 'check') {
    return { ok: false, error: 'Esto parece una ecuación: compruébala en la app Unidades.' }
  }
  if (!result.ok) return { ok: false, error: result.error || 'No se pudo calcular con unidades.' }
  const { display, simplified, dimension, formula, notes } = result
  if (!Number.isFinite(display.value)) return { ok: false, error: 'El resultado no es un número finito.' }
  const refused = new Set<string>()
  const usedVars = variablesIn(splitConversion(line)[0], (name) => Object.hasOwn(vars, name), [
    (name, place) => {
      const isUnit = isUnitInPlace?.(name, place) ?? false
      if (!isUnit) refused.add(name)
      return isUnit
    },
  ])
  return {
    ok: true,
    text: display.text,
    latex: display.latex,
    value: display.value,
    si: simplified?.text ?? null,
    siLatex: simplified?.latex ?? null,
    dimension,
    formula,
    notes,
    unitAns: `${display.value} ${display.unit}`.trim(),
    reuse: unitsReuseLatex(display.value, display.unit),
    usedVars,
    hiddenUnits: usedVars.filter((name) => refused.has(name) && findUnit(name)),
    inOneUnit(measures) {
      const all = measures.map((measure) => evaluateQuantity(measure, { vars, isUnitInPlace, angle }))
      // −5 °C is less than 0.
      const scale = all.find(onScale)?.unit
      return all.map((q) => (scale && !q.dimensionless ? convertTo(q, scale).value : q.si))
    },
  }
}

type ReadingOptions = Omit<UnitsLineOptions, 'readings'> & {
  vars: Readonly<Record<string, Quantity>>
  isUnitInPlace: UnitInPlace | undefined
}

function readAnswer(text: string): Quantity | null {
  const [, number, unit] = /^(\S+)\s*(.*)$/.exec(text.trim()) ?? []
  try {
    const answer = makeQuantity(Number(number), unit)
    return Number.isFinite(answer.si) ? answer : null
  } catch {
    return null
  }
}

/**
 * A letter that would be read as a unit where nobody writes one: in k_B*T, T is a variable that was never defined,
 * and no tesla. A unit stands behind a value.
 */
export function undefinedLetter(
  text: string,
  vars: Readonly<Record<string, Quantity>>,
  isUnitInPlace?: UnitInPlace,
): string | undefined {
  const find = (node: UnitsNode, behindValue = false): string | undefined => {
    switch (node.t) {
      case 'unit':
        return behindValue ? undefined : /^\p{L}(?!\p{L}|\d)/u.exec(node.text)?.[0]
      case 'bin':
        return (
          find(node.a, behindValue && '*/^'.includes(node.op)) ??
          find(node.b, '*/'.includes(node.op) && endsInValue(node.a))
        )
      case 'neg':
        return find(node.a)
      case 'call':
        return node.args.map((arg) => find(arg)).find(Boolean)
      default:
        return undefined
    }
  }
  const endsInValue = (node: UnitsNode): boolean => {
    if (node.t === 'name') return Object.hasOwn(vars, node.name) || !findConstant(node.name)
    if (node.t === 'bin' && node.op !== '+' && node.op !== '-')
      return endsInValue(node.op === '^' ? node.a : node.b)
    return true
  }
  try {
    return find(
      parseUnitsExpression(splitConversion(text)[0], {
        isVar: (name) => Object.hasOwn(vars, name),
        isUnitInPlace,
        isConstant: isConstantName,
      }),
    )
  } catch {
    return undefined // the units engine says what is wrong
  }
}
