/*
 * Gathers the forms and interactive views about derivatives into one ordered array, splicing in
 * the two groups of forms at their places.
 */
import { APPLIED_FORMS } from './applied-forms.ts'
import { createKinematicsView } from './kinematics.ts'
import { createNewtonExplorer } from './newton.ts'
import { createOptimisationView } from './optimisation.ts'
import { DERIVATIVE_FORM, RULE_FORMS } from './rule-forms.ts'
import { createTangentExplorer } from './tangent.ts'

/**
 * Each `make` written here holds the function itself, so loading the array builds none of these
 * views.
 */
export const DERIVATIVE_TOOLS = [
  DERIVATIVE_FORM,
  { id: 'tangent', label: 'Recta tangente y normal (punto arrastrable)', make: createTangentExplorer },
  ...RULE_FORMS,
  ...APPLIED_FORMS,
  { id: 'optim', label: 'Optimización (problemas de máximos y mínimos)', make: createOptimisationView },
  { id: 'kin', label: 'Cinemática: posición, velocidad y aceleración', make: createKinematicsView },
  { id: 'newton', label: 'Método de Newton-Raphson (iteraciones y tangentes)', make: createNewtonExplorer },
]
