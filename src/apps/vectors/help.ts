import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Vectores del plano y del espacio: escríbelos o arrástralos, y los que dependen de ellos los siguen. Dieciséis operaciones con resultado exacto, sus pasos y su construcción animada.',
  tips: [
    'u = (3, 2) crea un vector libre; w = 2u - v, uno que sigue a u y a v; k = 2, un número con deslizador.',
    'Entre dos vectores, la tecla × es el producto vectorial, y shift + × (o *), el escalar. En el plano usa cross2(u, v).',
    'Para escribir decimales con coma, separa las componentes con punto y coma: (1,5; 2).',
    'Los ángulos van en la unidad de la barra de estado: en grados, 2(cos(30), sin(30)) mide 2 y forma 30° con el eje x. Con el signo, 30° son grados en cualquier unidad.',
    'Los últimos vectores que añades o eliges en la lista son los operandos de Operar.',
  ],
  shortcuts: [
    ['tab', 'cambia de zona: Vectores → Operar → Ejemplos → plano'],
    ['▲ ▼', 'recorren la lista, las operaciones o los ejemplos'],
    ['enter (OK)', 'edita el vector elegido · anima la operación · abre el ejemplo'],
    ['var', 'pasa a recorrer con ▲ ▼ ◀ ▶ los controles y los pasos de la zona; esc vuelve'],
    ['◀ ▶ / tab en una casilla', 'pasan a la casilla anterior o siguiente (x, y, z) de la fila que editas'],
    ['del', 'borra los vectores elegidos (se puede deshacer)'],
    [
      '◀ ▶ ▲ ▼ en el plano',
      '2D: mueven la punta del vector elegido (1 con imán, 0.1 sin él) o el lienzo; 3D: giran la vista',
    ],
    ['+ −', 'zoom en el plano'],
    ['letras y cifras', 'en la zona Vectores van a la línea de comandos'],
    ['undo / redo', 'deshacer y rehacer (también Ctrl+Z / Ctrl+Y)'],
    ['menu', 'este menú'],
    ['esc', 'sale del campo, del lápiz de dibujo o del plano'],
    [
      'ratón o dedo',
      'arrastra las puntas; arrastra el cuerpo para trasladar el vector; con el lápiz, dibuja uno nuevo; en 3D arrastra para girar (Mayús + arrastrar punta: en vertical)',
    ],
  ],
} satisfies AppHelp
