import type { VideoScene } from '../../chapter.ts'
import { vtText } from '../../kit/text.ts'
import { vtBeatWindow } from '../../kit/timing.ts'

export default {
  ch: 'Historial y resultados exactos',
  icono: 'calculator',
  app: 'calculator',
  beats: [
    {
      t: 'Todo lo que calculas queda en el historial: ▲ y ▼ lo recorren, y ans trae el último resultado.',
      v: 'Todo lo que calculas queda en el historial: las flechas lo recorren, y la tecla de respuesta trae el último resultado.',
    },
    {
      t: 'Escribe ⅓ + ⅙ y pulsa enter: la respuesta es exacta, ½, con su decimal debajo.',
      v: 'Escribe un tercio más un sexto y pulsa énter: la respuesta es exacta, un medio, con su decimal debajo.',
      atLeast: 10,
    },
    {
      t: 'Las raíces también se simplifican: √8 es 2√2.',
      v: 'Las raíces también se simplifican: la raíz de ocho es dos por la raíz de dos.',
      atLeast: 7,
    },
    {
      t: 'La tecla S⇔D pasa el resultado a decimal, redondeado a 12 cifras significativas.',
      v: 'La tecla de exacto a decimal cambia el resultado, redondeado a doce cifras significativas.',
    },
    { t: 'Púlsala otra vez y vuelve la forma exacta: no se pierde nada.' },
  ],
  draw(ctx, p, k) {
    for (const [i, line] of ['▲ ▼ ans', '⅓ + ⅙ = ½', '√8 = 2√2', '2.82842712475', '2√2'].entries()) {
      vtText(ctx, line, 640, 340, { size: 72, align: 'center', a: vtBeatWindow(p, k, i, i + 1) })
    }
  },
} satisfies VideoScene
