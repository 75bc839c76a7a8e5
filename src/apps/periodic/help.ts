/*
 * Holds the Spanish texts with which the app explains itself: a summary, tips on writing formulas
 * and numbers, and pairs of a key and its effect.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * These sentences restate behaviour that is coded elsewhere, so a change to the keys has to be
 * carried over here by hand. The `tab` entry means the action that `mountFrame` handles in
 * `pageKey`: a real keyboard's Tab is left out by its `realKey` and moves between controls
 * instead.
 */
export default {
  summary:
    'Los 118 elementos con su ficha, su configuración electrónica y sus tendencias, y seis herramientas de química con pasos: masa molar, balanceo, estequiometría, disoluciones, pH y gases.',
  tips: [
    'En la Tabla, escribe un símbolo, un nombre o un número atómico para resaltarlo. Pellizca, o usa Ctrl + rueda, para acercarla.',
    'En una fórmula cuentan las mayúsculas: Co es cobalto y CO, monóxido de carbono. Con el teclado de la calculadora se escriben con alpha y shift.',
    'Las cargas van con ^ (Fe^3+, SO4^2-), el electrón es e-, y el punto de un hidrato se puede escribir con × (CuSO4*5H2O). La flecha puede ser =.',
    'En diluciones y gases, deja en blanco la incógnita. En estequiometría, un reactivo en blanco está en exceso.',
  ],
  shortcuts: [
    ['▲ ▼ ◀ ▶', 'En la Tabla, mueven el cursor. En una ficha, ◀ ▶ pasan de elemento.'],
    [
      '◀ ▶',
      'En Propiedades y Buscar, van de un control a otro; ▲ ▼ cambian la opción, o desde un campo desplazan los resultados.',
    ],
    ['▲ ▼', 'En Química, recorren los controles y los resultados; ◀ ▶ cambian la opción o la herramienta.'],
    ['enter', 'Abre la ficha del elemento, o lleva al resultado.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Colores, zoom, herramientas y envío a la calculadora.'],
  ],
} satisfies AppHelp
