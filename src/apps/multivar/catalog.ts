/*
 * Builds the catalogue of the app as one array: a description of the app as a whole, then an entry
 * for each tool. A tool entry takes two calls, the first settling the topic and the second passing
 * five texts in fixed order. The texts are plain literals, so a tab renamed elsewhere has to be
 * renamed here by hand.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Returns a function, not an entry: 'derivadas' thus serves four tools that differ only in their
 * texts.
 */
const tool = (topic: string) => toolsOn('calculo', topic)

/**
 * In the tool entries the first text is repeated after the › of the third, so the two change
 * together.
 */
export default [
  describeApp(
    'Derivadas, extremos, integrales y límites de funciones de varias variables.',
    'multivariable, f(x,y)',
  ),
  tool('derivadas')(
    'Derivadas',
    'Derivadas parciales y plano tangente',
    'Varias variables › Derivadas',
    'Gradiente, hessiana, derivada direccional y aproximación lineal en un punto.',
    'parcial, hessiana, direccional, Schwarz',
  ),
  tool('derivadas')(
    'Derivadas',
    'Regla de la cadena y jacobiano',
    'Varias variables › Derivadas',
    'Árbol de dependencias, derivadas de una composición y matriz jacobiana.',
    'jacobiana, composición',
  ),
  tool('derivadas')(
    'Extremos',
    'Extremos de varias variables',
    'Varias variables › Extremos',
    'Puntos críticos con su tipo, y extremos absolutos en una región cerrada.',
    'punto de silla, puntos críticos, Weierstrass',
  ),
  tool('derivadas')(
    'Lagrange',
    'Multiplicadores de Lagrange',
    'Varias variables › Lagrange',
    'Extremos con una o dos restricciones de igualdad.',
    'extremos condicionados, hessiano orlado',
  ),
  tool('integrales')(
    'Integrales',
    'Integrales dobles y triples',
    'Varias variables › Integrales',
    'En cartesianas, polares, cilíndricas y esféricas, con masa, centro de masas e inercia.',
    'integral múltiple, cambio de variable, momento de inercia',
  ),
  tool('limites')(
    'Límites',
    'Límites de dos variables',
    'Varias variables › Límites',
    'Trayectorias, coordenadas polares y acotación.',
    'límite doble, límites direccionales',
  ),
]
