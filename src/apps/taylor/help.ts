/*
 * Holds the Spanish help of the app as plain data: a summary, a list of tips, and pairs of a key
 * and its effect. `satisfies` checks the shape against AppHelp without widening the type of the
 * object.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * These texts repeat wording and behaviour coded elsewhere and must change with them: «Exacto
 * (CAS)» is the label of the panel's button, and Enter opening a series is done by the catalogue's
 * handleKey.
 */
export default {
  summary:
    'Taylor dibuja una función con sus polinomios y su error, y da el radio de convergencia, el resto de Lagrange y el aproximante de Padé. Series aplica los criterios de convergencia a Σ aₙ. Catálogo reúne doce series de Maclaurin.',
  tips: [
    'Arrastra el triángulo del eje, o el punto de la curva, para mover el centro a. También puedes escribirlo: pi/2, 1,5.',
    'La banda sombreada es el intervalo de convergencia. Fuera de ella, subir el grado empeora la aproximación.',
    'En la gráfica del error, la banda es el intervalo I y la línea de trazos, la precisión ε.',
    '«Exacto (CAS)» da el polinomio con fracciones y raíces, el término general y qué pasa en los extremos.',
    'El término de una serie se escribe en n: 1/n^2, (-1)^n/sqrt(n), n!/n^n. Los criterios se aplican con números: cuando no están seguros, dicen «no decide».',
    'Los ángulos van siempre en radianes. ln es el logaritmo natural y log, el decimal.',
  ],
  shortcuts: [
    ['▲ ▼', 'Sube y baja el grado N, o el número de términos. Desde un campo, recorre los controles.'],
    ['◀ ▶', 'Mueve el centro a.'],
    ['enter', 'Anima el grado. En Series escribe aₙ; en Catálogo abre la serie elegida.'],
    ['esc', 'Sale del campo, o detiene la animación.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Ejemplos, catálogo y «Escribir f(x)».'],
  ],
} satisfies AppHelp
