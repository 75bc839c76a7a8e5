import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Escribe una línea y pulsa enter: una función (sen x, f(x) = x²), una ecuación (x² + y² = 9), una inecuación (y > x²), una curva polar (r = 1 + cos θ) o paramétrica ((cos t, sen t)), un punto o un campo (y′ = x − y). Los ángulos van siempre en radianes; con comas decimales, las coordenadas y los argumentos se separan con punto y coma: (1,5; 2).',
  tips: [
    'Cada letra libre recibe un deslizador: escribe y = a sen(b x) y pulsa ▶ para animarlo.',
    'A trozos: {x<0: -x, x^2}. Con dominio: sqrt(x), 0 <= x <= 4.',
    'Con f definida puedes escribir f(x − 1), f′(x), derivada(f), tangente(f, a), normal(f, a), taylor(f, 0, 5), inversa(f) y riemann(f, 0, 2, 8). También valen las etiquetas: derivada(y1).',
    'area(f, g) sombrea y mide el área entre dos curvas, y area(f, a, b) la que queda bajo una. datos((1,2), (2,4)) dibuja puntos y ajuste((1,2), (2,4), lineal) los ajusta.',
    'Arrastra el plano para moverlo, y los números de un eje para estirarlo. La rueda y el pellizco hacen zoom.',
    'Toca una curva para trazarla. En Menú › Análisis están las raíces, los extremos, los cortes, las áreas y las longitudes.',
    'Para corregir una línea, selecciónala y tócala otra vez. Menú › Galería de ejemplos trae 94 gráficas hechas.',
  ],
  shortcuts: [
    [
      'enter',
      'Añade la línea escrita; sobre la gráfica, empieza a trazar, fija un límite o, en un campo, traza la solución que pasa por el centro.',
    ],
    ['tab', 'Pasa de la línea de entrada a la gráfica, a la tabla y de vuelta.'],
    [
      '▲',
      'Desde la línea de entrada, sube a la lista y a los deslizadores: ◀ ▶ eligen o mueven, y enter pulsa.',
    ],
    ['◀ ▶', 'Mueven el cursor al trazar; si no, la vista.'],
    ['▲ ▼', 'Cambian de curva al trazar; si no, mueven la vista.'],
    ['+ −', 'Sobre la gráfica, acercan y alejan.'],
    ['esc', 'Quita el resultado, la traza o la selección.'],
    ['menu', 'Zoom, análisis, tabla, estilos, ejemplos y exportación.'],
  ],
} satisfies AppHelp
