import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = (topic: string) => toolsOn('calculo', topic)

export default [
  describeApp(
    'Campos escalares y vectoriales: operadores, potenciales, integrales y teoremas.',
    'campos, nabla, coordenadas curvilíneas',
  ),
  tool('derivadas')(
    'Campo',
    'Operadores de un campo',
    'Cálculo vectorial › Campo',
    'Gradiente, divergencia, rotacional y laplaciano en coordenadas curvilíneas, con pasos.',
    'nabla, gradiente, divergencia, rotacional, laplaciano, esféricas, cilíndricas',
  ),
  tool('derivadas')(
    'Campo',
    'Potencial de un campo',
    'Cálculo vectorial › Campo',
    'Dice si un campo es conservativo o solenoidal, y halla su potencial escalar o vector.',
    'campo conservativo, irrotacional, función potencial',
  ),
  tool('integrales')(
    'Integrales',
    'Integrales de línea y de superficie',
    'Cálculo vectorial › Integrales',
    'Trabajo, circulación y flujo de un campo sobre una curva o una superficie parametrizada.',
    'trabajo, circulación, flujo',
  ),
  tool('integrales')(
    'Teoremas',
    'Teoremas de Green, Stokes y Gauss',
    'Cálculo vectorial › Teoremas',
    'Calcula los dos miembros del teorema y los compara.',
    'teorema de la divergencia, teorema del rotacional',
  ),
  tool('derivadas')(
    'Gráfica',
    'Líneas de campo',
    'Cálculo vectorial › Gráfica',
    'Flechas, líneas de corriente y mapa de color en un corte plano.',
    'líneas de corriente, campo vectorial',
  ),
]
