import { functionsWith } from '../../engines/functions.ts'
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = toolsOn('lineal', 'vectores')

export default [
  describeApp(
    'Vectores del plano y del espacio: operaciones exactas, paso a paso y dibujadas.',
    'flechas, fuerzas, geometría vectorial',
    `${functionsWith(({ real }) => real).join(' ')} nthRoot % ^ / ° ! dot cross norm`,
  ),
  tool(
    'Operar',
    'Suma y combinación de vectores',
    'Vectores › Operar',
    'Suma, resta, múltiplos y combinaciones lineales, con su paralelogramo.',
    'regla del paralelogramo, resultante, combinación lineal',
  ),
  tool(
    'Operar',
    'Módulo y dirección de un vector',
    'Vectores › Operar',
    'Longitud, vector unitario y cosenos directores.',
    'norma, versor, unitario, cosenos directores',
  ),
  tool(
    'Operar',
    'Ángulo y proyección',
    'Vectores › Operar',
    'Producto escalar, ángulo, proyección y parte perpendicular.',
    'producto escalar, ortogonales, paralelos, componente',
  ),
  tool(
    'Operar',
    'Áreas y volúmenes con vectores',
    'Vectores › Operar',
    'Producto vectorial y producto mixto, con el paralelogramo y el paralelepípedo.',
    'producto vectorial, producto cruz, producto mixto, momento',
  ),
  tool(
    'Operar',
    'Dependencia de vectores',
    'Vectores › Operar',
    'Decide si son independientes y, si no, da una relación entre ellos.',
    'independencia lineal, coplanares, base',
  ),
  tool(
    'Operar',
    'Vector entre dos puntos',
    'Vectores › Operar',
    'El vector AB y la distancia entre A y B, en el plano o en el espacio.',
    'distancia, vector director',
  ),
]
