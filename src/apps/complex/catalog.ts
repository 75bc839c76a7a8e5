/*
 * Describes the complex number app and its tools as a list of catalogue entries. The first covers
 * the app as a whole, and its last text joins the names of the engine functions flagged `complex`
 * with names and signs typed by hand. A function that gains the flag is therefore listed without
 * an edit here, while the typed ones have to be kept up by hand. The other entries cover one tool
 * each, with its title, its path through the app, a description and further words.
 */
import { functionsWith } from '../../engines/functions.ts'
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * `toolsOn` is called in two steps: the first takes a pair such as 'algebra' and 'complejos', and
 * the function it returns takes the texts of the entry. Domain colouring is the one entry placed
 * under 'calculo'.
 */
export default [
  describeApp(
    'Números complejos: formas, plano de Argand, raíces, funciones, matrices y corriente alterna.',
    'imaginarios, números complejos, Argand, fasores',
    `${functionsWith(({ complex }) => complex).join(' ')} cbrt % ^ / ° ! re im conj arg cis`,
  ),
  toolsOn('algebra', 'complejos')(
    'Calcular',
    'Formas de un complejo',
    'Complejos › Calcular',
    'Binómica, polar, trigonométrica y exponencial, con los pasos de cocientes, potencias y raíces.',
    'forma polar, forma binómica, módulo, argumento, De Moivre',
  ),
  toolsOn('algebra', 'complejos')(
    'Argand',
    'Plano de Argand',
    'Complejos › Argand',
    'Arrastra números y mira cómo se construyen su suma, su producto o su potencia.',
    'plano complejo, afijo',
  ),
  toolsOn('algebra', 'complejos')(
    'Raíces',
    'Raíces n-ésimas',
    'Complejos › Raíces',
    'Las n raíces de un complejo, vértices de un polígono regular.',
    'raíces de la unidad, De Moivre',
  ),
  toolsOn('calculo', 'complejo')(
    'Dominio',
    'Coloreado de dominio',
    'Complejos › Dominio',
    'Pinta una función compleja para ver sus ceros, polos y cortes, o transforma una rejilla con ella.',
    'mapeo conforme, transformación de Möbius',
  ),
  toolsOn('algebra', 'complejos')(
    'Matrices',
    'Matrices complejas',
    'Complejos › Matrices',
    'Determinante, inversa, sistemas y autovalores con entradas complejas.',
    'sistema complejo, matriz hermítica',
  ),
  toolsOn('algebra', 'complejos')(
    'AC',
    'Circuito RLC',
    'Complejos › AC',
    'Impedancia, corriente, factor de potencia y diagrama fasorial, en serie o en paralelo.',
    'fasores, corriente alterna, impedancia, admitancia, resonancia',
  ),
]
