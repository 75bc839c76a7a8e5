import { POLYHEDRA } from './polyhedra.ts'
import { ROUND_SOLIDS } from './round.ts'

export const SOLIDS = { ...POLYHEDRA, ...ROUND_SOLIDS }
