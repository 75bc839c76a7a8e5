import { ComplexNumber } from '../../../engines/complex/number.ts'
import type { AngleUnit, CasSuccess } from '../../../engines/engine.ts'
import { splitTopLevel } from '../../../engines/text/brackets.ts'
import { casTextToPlain } from '../../../engines/text/command-bridge.ts'
import { SEVERAL_VALUES } from '../../../engines/text/wording.ts'
import { type ComplexEnvironment, evalComplexExpr } from '../../../kit/complex/compile.ts'
import { type ComplexState, MAX_HISTORY } from '../state.ts'
import { type Line, readLine } from './line.ts'

type Entry = ComplexState['calc']['history'][number]

/** The last answer: a number, an equation that is being solved, or why there is none. */
type Answer = ComplexNumber | Line | string | undefined

/** The lines of the calculator: what they were worked out with, and those before. `saved` is the live record. */
export function createSession(
  saved: ComplexState['calc'],
  inputs: () => { env: ComplexEnvironment; angle: AngleUnit },
) {
  let ans: Answer
  let asked: { latex: string; ans: Answer; with: string } | undefined

  const written = () => JSON.stringify([inputs().angle, ...inputs().env])

  return {
    /** Like `readLine`, it throws the sentence to show. */
    ask(latex: string): Line {
      const { env, angle } = inputs()
      asked = { latex, ans, with: written() }
      if (ans && !(ans instanceof ComplexNumber) && USES_ANS.test(latex))
        throw new Error(typeof ans === 'string' ? ans : STILL_SOLVING)
      const line = readLine(
        latex,
        ans instanceof ComplexNumber ? new Map([...env, ['ans', ans]]) : env,
        angle,
      )
      if (line.kind === 'value') ans = line.value
      if (line.kind === 'equation') ans = line
      return line
    },
    /** What the algebra engine says of an equation; a single solution without letters is the last answer. */
    solved(equation: Line, { text = '', letters = '' }: Partial<Pick<CasSuccess, 'text' | 'letters'>> = {}) {
      if (ans === equation) ans = letters ? SEVERAL_VALUES : onlySolution(text)
    },
    /** There is no answer on the screen. */
    forget() {
      asked = undefined
    },
    /** The line to ask again, because the numbers of the plane or the angle unit are no longer those of its answer. */
    outdated(): string | undefined {
      if (!asked || asked.with === written()) return undefined
      ans = asked.ans
      return asked.latex
    },
    /** An equation has no result yet; one that is refused stays without. */
    remember(latex: string, result: string): Entry {
      const others = saved.history.filter((entry) => entry.latex !== latex)
      const entry = { latex, result }
      saved.history = [...others, entry].slice(-MAX_HISTORY)
      return entry
    },
    /** Puts the result of an equation where that stands, unless it was asked again or removed. */
    answer(asked: Entry, result: string) {
      saved.history = saved.history.map((entry) => (entry === asked ? { ...entry, result } : entry))
    },
  }
}

function onlySolution(solutions: string): ComplexNumber | string {
  const found = splitTopLevel(/^\{(.+)\}$/.exec(solutions)?.[1] ?? '').filter(Boolean)
  if (!found.length) return 'La última ecuación no ha dejado ningún número en «ans».'
  try {
    const [value] = found.map((text) => evalComplexExpr(casTextToPlain(text) ?? ''))
    if (found.length === 1) return value!
  } catch {} // with a letter there is one for each of its values
  return SEVERAL_VALUES
}

const USES_ANS = /(?<![A-Za-z\\])ans(?![A-Za-z])/
const STILL_SOLVING = 'La última ecuación aún se está resolviendo: espera a que termine para usar «ans».'
