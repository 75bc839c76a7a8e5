import type { AngleUnit } from '../../../engines/engine.ts'
import { type Judgement, judgeAnswer, judgeIdentity } from './check.ts'

/** Two typed sides, or an expression and what the algebra engine made of it. */
export type Question = { angle: AngleUnit } & (
  | { sides: readonly [string, string] }
  | { expression: string; answer: string }
)

const answerTo = (question: Question): Judgement =>
  'sides' in question
    ? judgeIdentity(question.sides, question.angle)
    : judgeAnswer(question.expression, question.answer, question.angle)

self.onmessage = ({ data }: MessageEvent<Question>) => self.postMessage(answerTo(data))
