import type { ComplexNumber } from '../../../engines/complex/number.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import type { ComplexEnvironment } from '../../../kit/complex/compile.ts'
import { type ComplexState, MAX_HISTORY } from '../state.ts'
import { type Line, readLine } from './line.ts'

type Entry = ComplexState['calc']['history'][number]

/** The lines of the calculator: what they were worked out with, and those before. `saved` is the live record. */
export function createSession(
  saved: ComplexState['calc'],
  inputs: () => { env: ComplexEnvironment; angle: AngleUnit },
) {
  let ans: ComplexNumber | undefined
  let asked: { latex: string; ans?: ComplexNumber; with: string } | undefined

  const written = () => JSON.stringify([inputs().angle, ...inputs().env])

  return {
    /** Like `readLine`, it throws the sentence to show. */
    ask(latex: string): Line {
      const { env, angle } = inputs()
      asked = { latex, ans, with: written() }
      const line = readLine(latex, ans ? new Map([...env, ['ans', ans]]) : env, angle)
      if (line.kind === 'value') ans = line.value
      return line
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
