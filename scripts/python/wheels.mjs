import { createHash } from 'node:crypto'
import fs from 'node:fs'
import path from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { say } from '../setup.mjs'
import { loadFromDistribution } from './packages.mjs'

/** Compiled for the runtime, and therefore only to be had from its own distribution. */
export const WHEELS = ['numpy', 'matplotlib']

/**
 * Puts the wheels and what they depend on into `folder`, checked against the runtime's lock file, and gives their
 * entries of that file: none where the distribution cannot be reached.
 */
export async function fetchWheels(folder, lock, scratch) {
  const names = new Set(WHEELS)
  for (const name of names) for (const needed of lock.packages[name].depends) names.add(needed)
  const downloads = path.join(scratch, 'wheels')
  try {
    const tooLong = delay(120_000).then(() => Promise.reject(new Error('it does not answer')))
    await Promise.race([loadFromDistribution(WHEELS, downloads), tooLong])
  } catch (error) {
    say(`NOTE: no ${WHEELS.join(' or ')} from the runtime's distribution (${error.message.slice(0, 60)})`)
    return {}
  }
  for (const name of names) {
    const { file_name, sha256 } = lock.packages[name]
    const wheel = fs.readFileSync(path.join(downloads, file_name))
    if (createHash('sha256').update(wheel).digest('hex') !== sha256)
      throw new Error(`${file_name} is not the file that the runtime's lock file names.`)
    fs.writeFileSync(path.join(folder, file_name), wheel)
  }
  return Object.fromEntries([...names].map((name) => [name, lock.packages[name]]))
}
