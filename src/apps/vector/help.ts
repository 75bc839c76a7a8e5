/*
 * Holds the Spanish help text of the vector calculus app: a summary, tips on notation and on the
 * limits of the theorems, and the keys. It is plain data without logic, and `satisfies` checks it
 * against AppHelp while keeping its literal types.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * Each shortcut pairs a key with its effect. What a key does depends on the open tab, so a change
 * to a tab's handleKey has to be repeated here: left and right, for instance, switch the language
 * in the code tab.
 */
export default {
  summary:
    'Campos escalares y vectoriales en cualquier sistema ortogonal: gradiente, divergencia, rotacional y laplaciano con pasos, potenciales, integrales de línea y de superficie, y los teoremas de Green, Stokes y Gauss.',
  tips: [
    'Las componentes van en la base local del sistema. Las letras griegas se escriben por su nombre (theta, phi, rho) o como θ, φ, ρ. Los ángulos van siempre en radianes; log es decimal y ln, natural.',
    'En Constantes escribe k=1, q=2*pi. El análisis las deja como letras; las integrales y la gráfica usan su valor. Si declaras I, E o e, son tus constantes. Con r=√(x²+y²+z²) puedes escribir x/r^3.',
    'Un campo irrotacional puede no ser conservativo si su dominio tiene un agujero: mira el ejemplo del vórtice.',
    'Si la región contiene una singularidad, los dos miembros de un teorema pueden diferir: el flujo de una carga puntual es 4π aunque su divergencia sea 0.',
    'Gráfica dibuja un corte plano del campo, o de cualquier resultado vectorial de Campo. El color indica el módulo.',
  ],
  shortcuts: [
    ['enter', 'Calcula, o carga el ejemplo. En Gráfica va a los controles.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['▲ ▼', 'Recorren los campos y los ejemplos. En Gráfica mueven el corte.'],
    ['◀ ▶', 'Desplazan la gráfica, o cambian el lenguaje del código.'],
    ['+ −', 'Acercan y alejan la gráfica.'],
    ['esc', 'Sale del campo.'],
    ['menu', 'Sistema, tipo de campo y opciones de la pestaña.'],
  ],
} satisfies AppHelp
