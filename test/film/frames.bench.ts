/*
 * Gives two benchmarks for each chapter file, the mean and the worst time of a frame, all measured
 * in one shared laboratory.
 */
import fs from 'node:fs'
import { type FilmLab, openFilmLab } from './lab.ts'

/**
 * `lessons/03-x/1-y.ts` becomes `03-x/1-y`; files of another form fall out.
 */
const chapters = fs
  .readdirSync(`${import.meta.dirname}/../../src/video`, { recursive: true, encoding: 'utf8' })
  .flatMap((file) => file.match(/^(?:lessons\/)?((?:\d\d-.*|reel)\/\d-[^.]*)\.ts$/)?.[1] ?? [])
  .filter((name) => name.includes(process.env.FILM ?? ''))
  .sort()

let lab: Promise<FilmLab> | undefined

async function frameTimes(name: string) {
  // The promise is kept, not its result, so calls that overlap still open a single laboratory.
  lab ??= openFilmLab()
  return (await lab).frameTimes(name)
}

export default Object.fromEntries(
  chapters.flatMap((name) => [
    [`${name}: mean frame (under 8 ms)`, async () => (await frameTimes(name)).mean],
    [`${name}: worst frame (under 50 ms)`, async () => (await frameTimes(name)).worst],
  ]),
)
