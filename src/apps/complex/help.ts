/*
 * Supplies the complex number app's help as plain data: a summary, tips and pairs of key and
 * effect, checked against AppHelp by `satisfies`. Nothing here is derived from the tabs, so a
 * change to their keys, notation or colours has to be carried over by hand.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The example of the cube root shows what a principal value means: −8 has modulus 8 and argument
 * 180°, so the root has modulus 2 and argument 60°, which is 1 + √3·i and not −2. The same number
 * could be typed in polar form as 2∠60°.
 */
export default {
  summary:
    'Números complejos en todas sus formas, con los pasos de cocientes, potencias y raíces. Arrástralos por el plano de Argand, colorea una función, resuelve ecuaciones y sistemas en ℂ y calcula circuitos de corriente alterna.',
  tips: [
    'La unidad imaginaria es i (shift + π) o j. Un número en forma polar se escribe 2∠60° (∠ es shift + punto); sin ° el ángulo va en la unidad de la barra de estado. Para operar con fasores, ponlos entre paréntesis.',
    'Aquí log es el logaritmo natural, igual que ln; el decimal es log10. Raíces y logaritmos dan su valor principal: la raíz cúbica de −8 es 1 + √3·i, y debajo salen las tres.',
    'Con un signo = se resuelve la ecuación en ℂ: z^2 + 2iz − 1 = 0.',
    'En Calcular, ans es el último resultado. Después de abrir Argand también valen sus números: z1, z2…',
    'En Dominio el tono es el argumento de f(z), rojo para los reales positivos. Los ceros son negros y los polos, blancos; cada banda dobla el módulo.',
    'En Argand, Raíces y Dominio las flechas actúan sobre el plano. Empieza a escribir para ir al campo (el signo negativo es la tecla (−)); desde él, ▲ ▼ recorren los demás controles y esc vuelve al plano.',
    'En AC, un componente con valor 0 no está en el circuito. Tensiones y corrientes se dibujan cada una a su escala.',
  ],
  shortcuts: [
    ['enter', 'Calcula. En Argand elige el número siguiente; en Dominio va a f(z).'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['▲ ▼', 'En Calcular, recorren el historial; ▼ baja también por el resultado.'],
    ['◀ ▲ ▼ ▶', 'Mueven el número elegido (Argand), cambian n (Raíces) o desplazan el plano (Dominio).'],
    ['+ −', 'Acercan y alejan el plano.'],
    ['esc', 'Borra la línea, o sale del campo.'],
    ['menu', 'Ejemplos y opciones de la pestaña.'],
  ],
} satisfies AppHelp
