/*
 * Describes the finance app and its tools for the catalogue, as data without any calculation. One
 * call gives the app's summary and related terms, and each further call describes one tool by tab,
 * title, formula or fields, a sentence and related terms. The entries are exported as a single
 * list.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * The two names are given once here, so every entry below is filed under the same pair.
 */
const tool = toolsOn('aplicadas', 'finanzas')

/**
 * The first argument of a tool is the tab that its sentence also names, so renaming a tab means
 * changing both. It need not be unique: three tools share 'Más' and differ by title.
 */
export default [
  describeApp(
    'Valor del dinero en el tiempo, tasas, préstamos, proyectos, depreciación y bonos, con sus pasos.',
    'matemática financiera, ingeniería económica',
  ),
  tool(
    'TVM',
    'Valor del dinero en el tiempo',
    'N, I/Y, PV, PMT, FV',
    'En la pestaña TVM: con cuatro de los cinco valores, calcula el otro.',
    'TVM, valor presente, valor futuro',
  ),
  tool(
    'Tasas',
    'Tasas equivalentes',
    'EA = (1 + j/m)^m − 1',
    'En la pestaña Tasas: pasa entre tasas nominales, periódicas, efectivas y continuas.',
    'efectiva anual, TAE, tasa anticipada',
  ),
  tool(
    'Amortización',
    'Tabla de amortización',
    'A = P·i/(1 − (1 + i)⁻ⁿ)',
    'En la pestaña Amortización: sistema francés, alemán o americano, con abonos y refinanciación.',
    'cuota de préstamo, hipoteca, saldo insoluto',
  ),
  tool(
    'Flujos',
    'Evaluación de proyectos',
    'VPN = Σ CFₜ/(1 + r)ᵗ',
    'En la pestaña Flujos: VPN, TIR, TIR modificada, beneficio-costo y recuperación.',
    'VAN, TIRM, flujo de caja',
  ),
  tool(
    'Depreciación',
    'Depreciación',
    'D = (C − S)/n',
    'En la pestaña Depreciación: línea recta, suma de dígitos, saldo decreciente o unidades producidas.',
    'valor en libros, Matheson',
  ),
  tool(
    'Bonos',
    'Bonos',
    'P = Σ CFₖ/(1 + y/m)ᵏ',
    'En la pestaña Bonos: precio, rendimiento, duración y convexidad.',
    'YTM, cupón, Macaulay',
  ),
  tool(
    'Más',
    'Interés y descuento',
    'F = P(1 + i)ⁿ',
    'En la pestaña Más: interés simple, compuesto o continuo, y descuento comercial o racional.',
    'interés compuesto, interés simple',
  ),
  tool(
    'Más',
    'Anualidades y gradientes',
    'VP = A·(1 − (1 + i)⁻ⁿ)/i',
    'En la pestaña Más: series de pagos iguales o crecientes, también diferidas.',
    'renta, perpetuidad',
  ),
  tool(
    'Más',
    'Inflación y divisas',
    '1 + i = (1 + r)(1 + π)',
    'En la pestaña Más: tasa real, poder adquisitivo y cambio de moneda.',
    'Fisher, tipo de cambio',
  ),
]
