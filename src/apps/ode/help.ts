/*
 * Holds the help text of the app as data: a summary, tips on how to write input, and pairs of a
 * key with what it does.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The number of methods in the summary is written by hand, while METHOD_IDS is derived from
 * OdeMethodTable plus rk45, so adding a method there means editing this text too. With satisfies,
 * a missing or misspelt field is a type error here.
 */
export default {
  summary:
    'Resolver clasifica una ecuación diferencial, la resuelve paso a paso y dibuja sus soluciones. Pendientes y Fase trazan las curvas que toques. Numérico compara ocho métodos. Laplace resuelve problemas con escalones e impulsos y estudia funciones de transferencia. Especiales da soluciones en serie y funciones especiales.',
  tips: [
    "Escribe y', y'', dy/dx o M dx + N dy = 0, y las condiciones tras una coma: y'' + y = 0, y(0)=1, y'(0)=0. Los decimales van con coma o con punto.",
    'Toca un tipo marcado con ✓ para resolver la ecuación por ese método.',
    'Cuando no hay fórmula se dibujan curvas numéricas. Las letras, como k, no se dibujan: ponles un valor.',
    'En Laplace, u(t-2) es el escalón y delta(t-pi) el impulso. Con un impulso en 0, las condiciones valen justo antes.',
    'Sin tocar el plano, escribe un punto en «Trazar por el punto». Un doble clic reencuadra.',
    'Los ángulos van siempre en radianes. ln es el logaritmo natural y log, el decimal.',
  ],
  shortcuts: [
    ['d/dx', 'Escribe la prima (′) en una ecuación.'],
    ['enter', 'Calcula.'],
    ['▲ ▼', 'Recorre los campos y los botones.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Ejemplos, y «Mover el plano» con las flechas, + y −.'],
  ],
} satisfies AppHelp
