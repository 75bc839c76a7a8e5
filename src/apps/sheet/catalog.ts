/*
 * Makes the sheet's entries for the shared catalog, all built once when the module loads. The
 * function records are derived from FUNCTION_REFERENCE, so a new entry there appears here without
 * another edit: `X: ['a; b', 'text', 'Y']` becomes the signature `X(a; b)` with the alias `Y`. The
 * handwritten records for the app and its tools come after them in the exported list.
 */
import type { CatalogRecord } from '../../shell/catalog/sources.ts'
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'
import { FUNCTION_REFERENCE } from './functions/reference.ts'

/** The functions of the sheet's own language. */
const FUNCTIONS = Object.entries(FUNCTION_REFERENCE).map(
  ([name, [args, description, ...aliases]]): CatalogRecord => ({
    kind: 'funcion',
    isOwn: true,
    name,
    category: 'aritmetica',
    sub: 'basica',
    area: 'Funciones de la hoja',
    signature: `${name}(${args})`,
    description,
    aliases,
  }),
)

/**
 * Only the functions are spread, being a list; each call below yields a single element. `toolsOn`
 * is curried: the first call takes the category and its subdivision, the second the texts of the
 * entry.
 */
export default [
  ...FUNCTIONS,
  describeApp(
    'Hoja de cálculo de laboratorio: fórmulas con unidades e incertidumbres, gráficas con barras de error, ajustes y CSV.',
    'tabla, celdas, fórmulas, excel, csv, laboratorio',
  ),
  toolsOn('aplicadas', 'unidades')(
    'Hoja',
    'Medidas con incertidumbre',
    '9,81 ± 0,02 m/s^2',
    'Escribe la medida en una celda: las fórmulas propagan su unidad y su incertidumbre, y dicen qué medida aporta más.',
    'propagación de errores, MEDIDA, MAGNITUD, CONVERTIR, INCERT',
  ),
  toolsOn('estadistica', 'descriptiva')(
    'Estadística',
    'Medidas repetidas',
    'x̄ ± t·s/√n',
    'La pestaña Estadística de la hoja da la media de una columna con su incertidumbre al 95 %.',
    'incertidumbre tipo A, PROMEDIO, DESVEST, INCERT.A, T.STUDENT95',
  ),
  toolsOn('estadistica', 'regresion')(
    'Gráfica',
    'Gráfica con barras de error',
    'y = (m ± u)·x + (b ± u)',
    'La pestaña Gráfica de la hoja dibuja hasta cuatro columnas y ajusta una curva por mínimos cuadrados.',
    'ajuste, PENDIENTE, INTERSECCION, COEFICIENTE.R2',
  ),
  toolsOn('aplicadas', 'unidades')(
    'Hoja',
    'Plantillas de laboratorio',
    'Hoja › menu › Plantillas de laboratorio',
    'Prácticas con sus instrucciones y sus fórmulas: solo faltan tus lecturas.',
    'péndulo, Hooke, Ohm, densidad, calorimetría, Snell, práctica',
  ),
]
