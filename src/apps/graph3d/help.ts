/*
 * Supplies the help panel with the Spanish texts of the 3D graphing app, as plain data without
 * logic. The input lines quoted in it are written in the notation that users type, so they have to
 * change along with the parser.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The number of scenes in the last tip is plain text; objects.test.ts expects the same 58 in
 * GALLERY, so adding an example means changing both. Each shortcut is a pair of keys and effect.
 * `satisfies` checks the object against AppHelp while compiling and has no effect at run time.
 */
export default {
  summary:
    'Escribe una línea y pulsa enter: una superficie (z = x² − y²), una ecuación (x² + y² + z² = 9), un plano (x + y + z = 2), una curva en t ((cos t, sen t, t)), una superficie en u y v, un punto (P = (1, 1, 2)), un campo (<−y, x, z>) o un sólido de revolución (rev(sqrt(x), 0, 4)). Los ángulos van en radianes.',
  tips: [
    'Los rangos van tras un punto y coma: (cos t, sen t, t/4) ; t=0..6pi.',
    'Sobre una región: z = x + y ; x=0..2 ; y=0..x, en polares z = 4 − x² − y² ; r=0..2 ; θ=0..2pi, o con una condición: z = xy; x² + y² ≤ 4.',
    'Cada letra libre recibe un deslizador: escribe z = a sen(x) cos(y) y pulsa ▶ para animarlo. Sin x ni y, r y θ son las coordenadas cilíndricas: z = r².',
    'rev(f, a, b, y) gira la curva alrededor de su eje vertical. El botón ▶ de su línea muestra cómo se genera.',
    'Arrastra para girar. Con dos dedos, con el botón derecho o con mayúsculas mueves la escena; la rueda y el pellizco hacen zoom.',
    'En Estilos están los colores, la opacidad, las curvas de nivel y la caja. Con la escala 1:1:1 los ejes guardan sus proporciones.',
    'Para corregir una línea, selecciónala y tócala otra vez. Menú › Galería de ejemplos trae 58 escenas hechas.',
  ],
  shortcuts: [
    ['enter', 'Va a la línea de entrada; en ella, añade lo escrito.'],
    ['◀ ▶ ▲ ▼', 'Giran la escena.'],
    [
      'enter ▲',
      'Sube de la línea de entrada a la lista y los deslizadores; ◀ ▶ los mueven y esc vuelve a la escena.',
    ],
    ['shift + flechas', 'Mueven la escena.'],
    ['+ −', 'Acercan y alejan.'],
    ['tab', 'Selecciona el objeto siguiente; con shift, el anterior.'],
    ['esc', 'Cierra los estilos, detiene el giro y los deslizadores, o vuelve del mapa a 3D.'],
    ['menu', 'Ejemplos, vistas, proyección, mapa de contorno, estilos y exportación.'],
    ['menu 8 1', 'Edita el objeto seleccionado.'],
  ],
} satisfies AppHelp
