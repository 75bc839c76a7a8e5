import type { CatalogRecord } from '../../shell/catalog/sources.ts'

export default [
  {
    kind: 'app',
    description:
      'Hoja de cálculo de laboratorio: fórmulas con unidades e incertidumbres, gráficas con barras de error, ajustes y CSV.',
    aliases: ['tabla', 'celdas', 'fórmulas', 'excel', 'csv', 'laboratorio'],
  },
  {
    kind: 'herramienta',
    name: 'Medidas con incertidumbre',
    tab: 'Hoja',
    category: 'aplicadas',
    sub: 'unidades',
    signature: '9,81 ± 0,02 m/s^2',
    description:
      'Escribe la medida en una celda: las fórmulas propagan su unidad y su incertidumbre, y dicen qué medida aporta más.',
    aliases: ['propagación de errores', 'MEDIDA', 'MAGNITUD', 'CONVERTIR', 'INCERT'],
  },
  {
    kind: 'herramienta',
    name: 'Medidas repetidas',
    tab: 'Estadística',
    category: 'estadistica',
    sub: 'descriptiva',
    signature: 'x̄ ± t·s/√n',
    description: 'La pestaña Estadística de la hoja da la media de una columna con su incertidumbre al 95 %.',
    aliases: ['incertidumbre tipo A', 'PROMEDIO', 'DESVEST', 'INCERT.A', 'T.STUDENT95'],
  },
  {
    kind: 'herramienta',
    name: 'Gráfica con barras de error',
    tab: 'Gráfica',
    category: 'estadistica',
    sub: 'regresion',
    signature: 'y = (m ± u)·x + (b ± u)',
    description:
      'La pestaña Gráfica de la hoja dibuja hasta cuatro columnas y ajusta una curva por mínimos cuadrados.',
    aliases: ['ajuste', 'PENDIENTE', 'INTERSECCION', 'COEFICIENTE.R2'],
  },
  {
    kind: 'herramienta',
    name: 'Plantillas de laboratorio',
    tab: 'Hoja',
    category: 'aplicadas',
    sub: 'unidades',
    signature: 'Hoja › menu › Plantillas de laboratorio',
    description: 'Prácticas con sus instrucciones y sus fórmulas: solo faltan tus lecturas.',
    aliases: ['péndulo', 'Hooke', 'Ohm', 'densidad', 'calorimetría', 'Snell', 'práctica'],
  },
] satisfies CatalogRecord[]
