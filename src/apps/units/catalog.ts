import { functionsWith } from '../../engines/functions.ts'
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = toolsOn('aplicadas', 'unidades')

export default [
  describeApp(
    'Conversión y cálculo con unidades, constantes físicas y análisis dimensional.',
    'conversor, magnitudes, sistema internacional',
    `${functionsWith(({ real, slope }) => real && slope).join(' ')} abs log max min hypot nthRoot % ^ / °`,
  ),
  tool(
    'Convertir',
    'Convertir unidades',
    '72 km/h → m/s',
    'Un valor en todas las unidades de su magnitud, con hasta doce conversiones favoritas.',
    'equivalencias, factor de conversión',
  ),
  tool(
    'Constantes',
    'Constantes físicas',
    'c, h, G, k_B…',
    'Los valores de CODATA 2022 con su incertidumbre, listos para insertar en un cálculo.',
    'CODATA, Planck, Boltzmann, Avogadro, velocidad de la luz',
  ),
  tool(
    'Dimensional',
    'Homogeneidad de una fórmula',
    'v = d/t',
    'En la pestaña Dimensional: dice si todos los miembros tienen la misma dimensión.',
    'análisis dimensional, ecuación de dimensiones',
  ),
  tool(
    'Dimensional',
    'Teorema Π de Buckingham',
    'Π₁ = f(Π₂, …)',
    'En la pestaña Dimensional: los grupos adimensionales de unas variables.',
    'grupos adimensionales, Reynolds',
  ),
]
