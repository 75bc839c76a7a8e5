import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Un cuaderno de álgebra: escribe una integral, una ecuación, una matriz o una ecuación diferencial como en el libro y pulsa enter. La respuesta sale exacta, con su valor decimal y, en «Ver pasos», el camino hasta ella con la razón de cada paso.',
  tips: [
    'Comandos (tecla menu) reúne más de cincuenta operaciones. Búscalas por su nombre en español o en inglés: cada una trae ejemplos que se calculan al pulsarlos.',
    'Una ecuación, una inecuación o un sistema se resuelven sin más: 2x^2 − 5x + 3 = 0. Los comandos van con paréntesis o con un espacio: derivar x^2.',
    'Define lo que vayas a repetir: f(x) = x^2 + 1, a := 3, o una matriz A con el botón de la cuadrícula. Vale en todas las líneas siguientes.',
    'Una ecuación diferencial se escribe tal cual, con sus condiciones detrás: y″ + y = 0, y(0) = 1, y′(0) = 0.',
    '▲ elige respuestas anteriores; enter las escribe en la línea. Dos toques sobre una hacen lo mismo.',
    'Si un cálculo tarda demasiado, pulsa la cruz que tiene al lado: puedes seguir enseguida.',
    'El botón abc cambia a texto: x^2*sin(x).',
  ],
  shortcuts: [
    ['enter', 'Calcula la línea, o copia en ella lo que está elegido.'],
    ['▲ ▼', 'Recorre las entradas y sus resultados.'],
    [
      '▲, tab',
      'Va a los botones de la respuesta elegida (pasos, graficar, cancelar…): las flechas los recorren.',
    ],
    ['menu', 'Abre los comandos.'],
    ['var', 'Muestra las definiciones.'],
    ['S⇔D', 'Cambia entre valores exactos y decimales.'],
    ['ans', 'Escribe el último resultado.'],
    ['shift + ans', 'Copia el resultado elegido.'],
    ['esc', 'Quita la elección o borra la línea.'],
  ],
} satisfies AppHelp
