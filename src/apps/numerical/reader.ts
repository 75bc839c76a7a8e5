import { namesShownIn } from '../../domain/cas-commands/names-shown.ts'
import { slopeText } from '../../domain/ode/typed-equation.ts'
import { plainName } from '../../engines/numeric/formula/parsing.ts'
import type { Formula } from '../../engines/numeric/formula.ts'
import { parseMatrixText, parseVectorText } from '../../engines/numeric/numerical-tools.ts'
import { withGreekSigns } from '../../engines/tree/names.ts'
import { nameIn } from '../../engines/tree/words.ts'
import { markFault } from '../../kit/frames/answer.ts'
import { type NxForm, nxReadInt, nxReadNumber } from '../../kit/frames/numeric/numeric-frame.ts'
import type { AppContext } from '../../shell/apps/contract.ts'

export type Reader<Key extends string> = Awaited<ReturnType<typeof createReader<Key>>>

/**
 * Reads the fields of a form. What cannot be read marks its field and rejects with a sentence; `name` is for that. Numbers that
 * may have two readings are read by all that the user has `written`. An empty field holds what `empty` says, if it does.
 */
export async function createReader<Key extends string>(
  ctx: AppContext,
  form: NxForm<Key>,
  written: readonly string[] = [],
  empty: Partial<Record<Key, string>> = {},
) {
  const { readFormula } = await ctx.engines.get('numeric')
  function formula(text: string, variables: string[]): Formula {
    const reading = readFormula(text, variables, { written })
    if (!reading.ok) throw new Error(text.trim() ? reading.error : 'Falta una expresión.')
    return reading
  }
  /** "left = right" is the function left − right, and "f(x) = …" or "y = …" the function itself. */
  function equation(text: string, variables: string[]) {
    const sides = text.split('=')
    const readings = sides.map((side) => readFormula(side, variables, { written }))
    const [f, g] = readings
    if (sides.length === 2 && f?.ok && g?.ok)
      return (...values: number[]) => f.fn(...values) - g.fn(...values)
    const whole = readFormula(text, variables, { written })
    if (whole.ok) return whole.fn
    if (sides.length > 2) throw new Error('Una ecuación lleva un solo signo =.')
    return formula(sides[readings.findLastIndex(({ ok }) => !ok)]!, variables).fn
  }
  function entry(text: string) {
    const reading = readFormula(text, [], { written })
    const value = reading.ok ? reading.fn() : Number.NaN
    if (!Number.isFinite(value)) throw new Error(`«${text}» no es un número.`)
    return value
  }
  function given<Value>(key: Key, name: string, reader: (text: string) => Value) {
    return read(key, (text) => {
      if (!text) throw new Error(`Falta ${name}.`)
      return reader(text)
    })
  }
  const number = (name: string, text: string) => nxReadNumber({ ...ctx, written }, text, name)
  const read = <Value>(key: Key, reader: (text: string) => Value) =>
    form.read(key, (text) => reader(text.trim() || (empty[key] ?? '')))
  const lines = (text: string) => text.split(/[\n;]/).filter((line) => line.trim())

  return {
    /** Marks a field that was read, but cannot count. */
    refuse: (key: Key) => markFault(form.inputs[key]),
    number: (key: Key, name: string) => read(key, (text) => number(name, text)),
    positive: (key: Key, name: string, complaint = 'La tolerancia debe ser positiva.') =>
      read(key, async (text) => {
        const value = await number(name, text)
        if (value <= 0) throw new Error(complaint)
        return value
      }),
    whole: (key: Key, name: string, min: number, max: number) =>
      read(key, (text) => nxReadInt(ctx, text, name, min, max)),
    /** Where one number is expected, its comma is decimal. */
    vector: (key: Key, name: string, expected?: number) =>
      given(key, name, (text) =>
        expected === 1 && /^\s*\S+\s*$/.test(text) ? [entry(text)] : parseVectorText(text, entry),
      ),
    matrix: (key: Key, name: string) => given(key, name, (text) => parseMatrixText(text, entry)),
    formula: (key: Key, variables = ['x']) => form.read(key, (text) => formula(text, variables)),
    /** The g of x = g(x), which may be written whole. */
    iterated: (key: Key) =>
      form.read(key, (text) => {
        if (!text.trim()) throw new Error('Falta g(x): despeja una x de f(x) = 0.')
        return formula(text.replace(/^\s*x\s*=|=\s*x\s*$/, ''), ['x']).fn
      }),
    equation: (key: Key) => form.read(key, (text) => equation(text, ['x'])),
    /** The right sides of y′ = f(t, y), one for each unknown: on lines of their own, or between semicolons. */
    slopes: (key: Key, names: string[], clocks: string[]) =>
      given(key, 'una expresión', (text) => {
        const unknowns = names.map(plainName)
        return lines(text).map((line, k) => {
          const side = slopeText(line, clocks[0] ?? 't', [unknowns[k] ?? unknowns[0]!], unknowns)
          return formula(side, [...unknowns, ...clocks]).fn
        })
      }),
    equations: (key: Key, variables: string[]) =>
      given(key, 'una expresión', (text) => lines(text).map((line) => equation(line, variables))),
    /** The letters of equations, in their order. Where an equation would be left without one, e and i are letters, too. */
    letters: (key: Key) =>
      given(key, 'una expresión', (text) => {
        const shown = [...namesShownIn(text).values()].flatMap((one) => {
          const name = nameIn(one)
          return name && !name.refused ? [name.text] : []
        })
        const letters = new Set<string>()
        for (const side of lines(text).flatMap((line) => line.split('='))) {
          const reading = readFormula(side, ['e', 'i', ...shown], { written, parameters: 'free' })
          if (reading.ok) for (const name of [...reading.uses, ...reading.params]) letters.add(name)
        }
        const others = [...letters].filter((name) => name !== 'e' && name !== 'i')
        return (others.length < lines(text).length ? [...letters] : others)
          .map(withGreekSigns)
          .sort((a, b) => a.localeCompare(b, 'es', { numeric: true }))
      }),
    names: (key: Key, most: number) =>
      given(key, 'el nombre de las incógnitas', (text) => {
        const names = text.split(/[\s,;]+/).filter(Boolean)
        const bad = names.find((name, i) => !/^\p{L}[\p{L}\d_]*$/u.test(name) || names.indexOf(name) < i)
        if (bad) throw new Error(`«${bad}» está repetido o no sirve como nombre de una incógnita.`)
        if (names.length > most) throw new Error(`Como mucho ${most} incógnitas.`)
        return names
      }),
  }
}
