/** The manual's chapters in the order of their buttons. Written for somebody who opens the calculator for the first time. */
export const MANUAL_TEXTS = [
  {
    id: 'inicio',
    label: 'Empezar',
    text: `
## Tu primera cuenta
1. En la biblioteca, abre **Calculadora**: tócala, o escribe su número.
2. Escribe la cuenta con las teclas, como en el cuaderno. La tecla **□/□** hace una fracción y **√** una raíz.
3. Pulsa **enter**. El resultado aparece exacto y, si hace falta, también en decimales.

La tecla **S⇔D** cambia entre las dos formas. La tecla **ans** trae el último resultado a la cuenta nueva; si empiezas por **+**, **×** o **x²**, se escribe sola.

## Moverse
- **⌂** vuelve a la biblioteca. La app que dejas queda como estaba.
- **menu** abre el menú de cada app. Los números eligen.
- **esc** cierra lo último que se abrió.
- La ayuda de la app en la que estás se abre desde **Ajustes** (shift + ⌂) o con **F1**.

Todo se guarda solo, en este dispositivo.
`,
  },
  {
    id: 'apps',
    label: 'Las apps',
    text: `
## Encontrar lo que buscas
- El **catálogo** (shift + menu) busca por nombre funciones, comandos y herramientas de todas las apps. Escribe un ejemplo en la línea, o abre la app en la pestaña de la herramienta.
- **Operaciones**, en el menú de la Calculadora, ordena por temas lo que se estudia en clase.
- Casi todas las apps traen ejemplos en su menú, y cada una tiene su ayuda (**F1**).

## De una app a otra
- A **Gráficas 2D** llegan las funciones de la Calculadora, del CAS y de Python, los datos de la Hoja de cálculo, los ajustes de Estadística y las curvas de Cónicas.
- A **Gráficas 3D**, los sólidos de Geometría y las superficies de Varias variables.
- A la **Calculadora**, los resultados del CAS, de Matrices y de la Tabla periódica, y las constantes de Unidades y de Física.
- Al **CAS**, las líneas de la Calculadora, los resultados de Matrices y las órdenes de Python.
- A **Programación**, cada programa de Algoritmos, traducido a Python.

Cada app tiene sus propias variables. Por eso una línea viaja con sus valores ya escritos.
`,
  },
  {
    id: 'teclado',
    label: 'Teclado',
    text: `
## Las dos teclas de color
- **shift** activa lo que está escrito en ese color sobre cada tecla.
- **alpha** escribe la letra de cada tecla. Con shift además, en mayúscula.

Púlsalas una vez para una sola tecla. Púlsalas dos veces seguidas para que se queden puestas; una más las quita.

## El súper teclado
**shift + alpha** abre nueve pestañas con símbolos, plantillas y letras griegas. Puedes buscar por nombre y guardar tus favoritos.

## Más sitio para la pantalla
El botón del teclado, arriba a la derecha, lo hace compacto o lo oculta. Entonces queda una fila con las teclas básicas.

## Teclado físico
Escribe igual que en el teclado de Tavelo: **/** hace una fracción, **^** un exponente, y palabras como *sen*, *sqrt* o *pi* se convierten solas. Una línea escrita vale lo mismo que pegada: *1/x+1* es 1/x más 1, y un exponente largo va entre paréntesis, *2^(n+1)*.

**Tab** pasa al campo siguiente. Una tabla o un dibujo puede usar esa tecla para lo suyo: pulsa antes **Esc**, y Tab sale de ahí.
`,
  },
  {
    id: 'formulas',
    label: 'Fórmulas',
    text: `
## Como en el cuaderno
Las flechas mueven el cursor dentro de la fórmula. Para salir de un exponente o de una fracción, pulsa **▶**.

- Selecciona una parte y pulsa **□/□**: pasa a ser el numerador.
- El signo de multiplicar se puede omitir: *2x*, *3(x+1)*, *2π*.
- **EE** escribe una potencia de diez: 3 EE 8 es 3·10⁸.

## Ángulos
Los botones **RAD**, **DEG** y **GRA** de la barra de arriba valen para la Calculadora, el CAS, Complejos, Vectores, Unidades, Algoritmos y las identidades de Trigonometría. Mira cuál está marcado antes de calcular un seno. Si escribes 30°, son grados en cualquier modo.

En las gráficas, en las apps de cálculo y en Python, las funciones usan siempre radianes. Lo que grafiques desde DEG llega convertido: sen(x) se dibuja como sen(x·π/180).

## Logaritmos
**ln** es el logaritmo natural y **log**, el decimal. En Python y en Complejos, *log* es el natural; *log10* es el decimal en todas partes.

## Exacto o decimal
En modo exacto, 1/3 sigue siendo 1/3 y √8 es 2√2. La tecla **S⇔D** pasa a decimales.

La Calculadora dice sobre su historial cómo da los resultados: toca **EXACTO** para cambiarlo, y **NORM 12** para elegir los dígitos. *Resultado*, *Formato numérico* y *Dígitos*, en **Ajustes**, solo valen para las apps que aún no tienen los suyos.
`,
  },
  {
    id: 'examen',
    label: 'Modo examen',
    text: `
## Para el docente
En **Ajustes**, *Modo examen*, eliges qué se bloquea y, si quieres, un PIN. La calculadora empieza en blanco y muestra una luz y el tiempo transcurrido.

Con el CAS bloqueado se ocultan también las apps que lo necesitan, y la Calculadora no resuelve ecuaciones, integrales, derivadas, límites ni sumatorias. Las demás cuentas siguen, y **Métodos numéricos** aproxima integrales y raíces.

Al salir se borra todo lo hecho en el examen y vuelven los datos del estudiante, tal como estaban. El registro anota el inicio, el final y cada PIN incorrecto.

## Para el estudiante
Tus datos no se pierden: se apartan. Si el dispositivo se apaga en medio, al encenderlo todo sigue en su sitio.
`,
  },
  {
    id: 'sin-conexion',
    label: 'Sin conexión',
    text: `
## Funciona sin internet
Todo se calcula en tu dispositivo, también el álgebra y tus programas de Python. La primera vez, Tavelo guarda lo que necesita; cuando termina, avisa: *Listo para usarse sin conexión*.

Para tenerla como una app más, usa **Ajustes**, *Instalar app*.

## Tus datos
El historial, las variables y los ajustes se guardan en este navegador y no salen de él. Si borras los datos del sitio, se pierden.
`,
  },
] as const

/** The outside work that the program stands on: name, what it does here, licence. */
export const CREDITS: readonly [string, string, string][] = [
  ['SymPy, mpmath', 'Cálculo simbólico', 'BSD'],
  ['Pyodide, CPython', 'Python dentro de la página', 'MPL 2.0, PSF'],
  ['math.js', 'Lectura y cálculo de expresiones', 'Apache 2.0'],
  ['decimal.js', 'Decimales de las finanzas', 'MIT'],
  ['MathLive', 'Escritura de fórmulas', 'MIT'],
  ['KaTeX', 'Composición de fórmulas', 'MIT'],
  ['three.js', 'Gráficas 3D', 'MIT'],
  ['CodeMirror, Lezer', 'Editor de Python', 'MIT'],
  ['Jedi, parso, pyflakes', 'Sugerencias y avisos del editor', 'MIT'],
  ['Lucide', 'Iconos', 'ISC'],
  ['Workbox', 'Uso sin conexión', 'MIT'],
  ['IBM Plex', 'Tipos de letra', 'OFL 1.1'],
]

export const AUTHORSHIP = `
Tavelo, su nombre y sus textos pertenecen a sus autores. Las bibliotecas y los tipos de letra de la tabla son de los suyos y se usan según sus licencias.
`
