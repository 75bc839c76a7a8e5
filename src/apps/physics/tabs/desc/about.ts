import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Una carrera de cuentas por cinco curvas, y un cuenco en el que todas llegan al fondo a la vez.',
  aliases: ['braquistócrona', 'tautócrona', 'descenso más rápido'],
  tip: 'con Δx grande y Δy pequeño, la cicloide baja más que la meta y aun así gana.',
} satisfies AboutTab
