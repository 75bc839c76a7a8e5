import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Cargas puntuales con sus líneas de campo y equipotenciales: el campo, la fuerza y el potencial en un punto, paso a paso.',
  aliases: ['ley de Coulomb', 'campo eléctrico', 'potencial eléctrico', 'dipolo', 'electrostática'],
  tip: 'arrastra las cargas y la de prueba; las flechas mueven la elegida y del la borra.',
} satisfies AboutTab
