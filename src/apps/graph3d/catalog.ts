import { describeApp } from '../../shell/catalog/tools.ts'

export default [
  describeApp(
    'Dibuja en el espacio superficies explícitas, paramétricas e implícitas, curvas, planos, puntos, campos vectoriales y sólidos de revolución, con deslizadores, curvas de nivel y mapa de contorno.',
    'superficie, tres dimensiones, cuádrica, curva en el espacio, curvas de nivel, mapa de contorno, sólido de revolución, campo vectorial',
  ),
]
