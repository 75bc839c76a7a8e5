import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Convertir pasa un valor a todas las unidades de su magnitud. Calcular opera con cantidades y constantes. Constantes reúne los valores de CODATA 2022. Dimensional comprueba una fórmula y busca sus grupos Π.',
  tips: [
    'En Calcular, → pide el resultado en otra unidad: 72 km/h → m/s. ans es el resultado anterior.',
    'Tras un número, h son horas; suelta, es la constante de Planck. Una constante elegida de la lista o de las sugerencias siempre vale lo que debe.',
    'Un ángulo sin unidad, como en sin(30), se lee en el modo RAD, DEG o GRA; sin(30°) son siempre grados.',
    'Mayúsculas y minúsculas cuentan: mW y MW son unidades distintas.',
    'Una diferencia de temperaturas se escribe Δ°C: 30 °C − 10 °C son 20 Δ°C.',
    'En Dimensional, cada variable se declara como nombre: unidad, o nombre = unidad, y se separan con «;».',
  ],
  shortcuts: [
    ['enter', 'Calcula. En Constantes, lleva la elegida a Calcular.'],
    ['▲ ▼', 'Recorre los controles, el historial de Calcular o las constantes.'],
    ['◀ ▶', 'Cambia la magnitud, la unidad o el modo.'],
    ['sto→', 'Escribe la flecha de conversión.'],
    ['esc', 'Vacía el campo.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
  ],
} satisfies AppHelp
