/*
 * Holds the Spanish help text of the finance app, checked against the help panel's type but
 * otherwise plain data.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The tips restate rules that are carried out elsewhere, so they must change together: the form «3
 * 2000 plazo» is what parseExtraPayments reads, and moving through fields and tabs is decided by
 * the key handler of the app. With satisfies, a wrong shape fails to compile.
 */
export default {
  summary:
    'Matemática financiera con 40 dígitos y con sus pasos: valor del dinero en el tiempo, tasas equivalentes, préstamos, proyectos, depreciación, bonos, anualidades, inflación y divisas.',
  tips: [
    'Lo que recibes es positivo y lo que pagas, negativo: en un préstamo, PV y PMT llevan signos opuestos.',
    'Las tasas se escriben en tanto por ciento: 6 es el 6 %.',
    'Los campos admiten coma decimal y expresiones como 10/12. Los miles pueden ir seguidos o separados: 200 000, 1.000.000 o 1,500.50. En un monto, 12.345 y 10,000 son miles; en una tasa, un tiempo o el precio de un bono, decimales.',
    'En TVM, N cuenta pagos, o el tiempo que elijas al lado: 25 años de pagos mensuales son 300 pagos.',
    'En TVM, en Bonos y en Interés, enter calcula el campo que dejes vacío.',
    'Un abono extraordinario se escribe «3 2000 plazo» si acorta el préstamo, o «3 2000 cuota» si baja la cuota.',
    'Si los flujos cambian de signo más de una vez puede haber varias TIR: decide con el VPN o con la TIRM.',
  ],
  shortcuts: [
    ['enter', 'Calcula.'],
    ['▲ ▼ tab', 'Recorre los campos.'],
    ['◀ ▶', 'Fuera de los campos, cambia de pestaña.'],
    ['esc', 'Sale del campo.'],
    ['menu', 'Ejemplos, exportar la tabla y «Restablecer esta pestaña».'],
  ],
} satisfies AppHelp
