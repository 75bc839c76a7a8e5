/*
 * Times one long, steep projectile flight integrated under quadratic drag.
 */
import { simulateProjectile } from './projectile.ts'

export default {
  'the longest flight under quadratic drag (aim: 5 ms)': () =>
    simulateProjectile({ v0: 100, deg: 89, h0: 100, g: 1, drag: 'quad', k: 0.1 }),
}
