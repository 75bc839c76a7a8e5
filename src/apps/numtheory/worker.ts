/*
 * Answers each message with the result of `answerTo`.
 */
import { answerTo, type Request } from './operations/tabs.ts'

self.onmessage = ({ data }: MessageEvent<Request>) => self.postMessage(answerTo(data))
