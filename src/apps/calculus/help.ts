/*
 * Holds the Spanish texts of the app's help: a summary, a list of tips, and shortcuts as pairs of
 * key and effect. There is no logic here; `satisfies AppHelp` checks the shape while the object is
 * compiled.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * Several tips state rules that the tools carry out, so a change in a tool has to be repeated
 * here. The tip on rates of change, for example, describes what `readRelatedRates` accepts: of
 * "x=3; x'=2" it files 3 under the values of x and 2 under its rates. Tabs and tools are quoted by
 * their labels and must follow any renaming.
 */
export default {
  summary:
    'El cálculo de una variable con pasos y con dibujo: estudia una función entera y resuelve límites, derivadas, integrales, áreas y volúmenes, series, transformadas y sucesiones. Cada pestaña tiene varias herramientas, y cada herramienta sus ejemplos.',
  tips: [
    'Elige la herramienta en la lista de arriba, o con el menú. Un ejemplo rellena los campos y calcula.',
    'Los ángulos van siempre en radianes. ln es el logaritmo natural y log el decimal; ∞ se escribe oo.',
    'Una función puede traer su propia letra: C(q) = 5q + 100. La respuesta la llama x, y lo dice.',
    'Un punto puede ser una expresión: pi/2, sqrt(2) o 1,5. Se calcula con su valor exacto.',
    'El análisis completo da los extremos absolutos si escribes a y b. En una función periódica, k es cualquier entero.',
    'En Recta tangente, Newton y Cinemática se arrastra el punto sobre la curva.',
    "En Razones de cambio, x = 3 es un valor y x' = 2 (o dx/dt = 2) su razón de cambio; los datos se separan con «;».",
    'En Áreas y volúmenes, deja a y b vacíos para que se busquen los cortes. El eje de giro es una recta: y = 0, x = 2, y = x.',
    'En Progresiones, escribe tres de los cinco datos y deja los demás vacíos. Una recurrencia usa a(n-1), a(n-2) y a(n-3).',
    'Lo que no tiene forma exacta se da con decimales, y la respuesta lo dice.',
  ],
  shortcuts: [
    ['enter', 'Calcula.'],
    ['tab', 'Pasa a la pestaña siguiente; con shift, a la anterior.'],
    ['▲ ▼', 'Recorren los campos y la respuesta. Después de esc, cambian de herramienta.'],
    [
      '◀ ▶',
      'Fuera de un campo, mueven el punto de la tangente, el instante, el paso de Newton o el n de una suma de Riemann.',
    ],
    ['menu', 'Lista todas las herramientas, pestaña por pestaña.'],
  ],
} satisfies AppHelp
