import { CHI_SQUARE_TESTS } from './chi-square.ts'
import { INTERVALS } from './intervals.ts'
import { ANOVAS, REGRESSIONS } from './linear-models.ts'
import { SAMPLING_AND_UNCERTAINTY } from './measurement.ts'
import { NONPARAMETRIC_TESTS } from './nonparametric.ts'
import { PARAMETRIC_TESTS } from './parametric.ts'
import type { InferenceProcedure } from './procedure.ts'

/** Every procedure, by the groups of the selector. */
export const InferenceCatalog: Record<string, readonly InferenceProcedure[]> = {
  'Intervalos de confianza': INTERVALS,
  'Contrastes paramétricos': PARAMETRIC_TESTS,
  'Pruebas χ²': CHI_SQUARE_TESTS,
  ANOVA: ANOVAS,
  'No paramétricas y normalidad': NONPARAMETRIC_TESTS,
  Regresión: REGRESSIONS,
  'Muestreo e incertidumbre': SAMPLING_AND_UNCERTAINTY,
}

/** An id that names none gives the first. */
export function findProcedure(id: string): InferenceProcedure {
  const all = Object.values(InferenceCatalog).flat()
  return all.find((procedure) => procedure.id === id) ?? all[0]!
}
