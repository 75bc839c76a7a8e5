/*
 * Supplies the examples on loops, nested loops and functions with richer parameters. Each program
 * stands alone, and `inArea` gives a whole group its area. Defaults, `*` and `**` are written
 * inside `firma` and reach `readParameters` as part of the parameter text, so a value left out of
 * `prueba`, such as `iva`, falls back on the signature. `espera` is compared as a string with the
 * shown result, and so 6/36 has to be written as 0.166666666667, with the same rounding. What
 * `mostrar` prints along the way is not part of that comparison.
 */
import { inArea } from './example.ts'

/**
 * Starting values and order carry these results. At 5 % the capital is about 1980 after 14 years
 * and 2079 after 15, so the loop ends at 15. After k rounds of Fibonacci `a` holds term k, which
 * makes 0 the answer for n = 0. The digit count tests at the end: 40502 shrinks to 4050, 405, 40,
 * 4, 0 in five rounds, and 0 itself still counts one. In the triples, starting `b` at `a` and `c`
 * at `b` finds 3, 4, 5 once. Hanoi counts 0, 1, 3, 7 and recurses before `mostrar`, so the moves
 * appear in playing order.
 */
export const loops = [
  ...inArea('Ciclos', [
    {
      id: 'suma-gauss',
      titulo: 'La suma de 1 a n',
      nivel: 1,
      d: 'Suma los números de 1 a n.',
      aprende: 'un acumulador empieza en 0 y crece en cada vuelta.',
      firma: 'gauss(n)',
      tipo: 'entero',
      prueba: { n: '100' },
      espera: 5050,
      codigo: `
S := 0
para k desde 1 hasta n
  S := S + k
devolver S`,
    },
    {
      id: 'factorial',
      titulo: 'Factorial',
      nivel: 1,
      d: 'Multiplica los números de 1 a n.',
      aprende: 'un producto acumulado empieza en 1, no en 0.',
      firma: 'fact(n)',
      tipo: 'entero',
      prueba: { n: '10' },
      espera: 3628800,
      codigo: `
F := 1
para k desde 2 hasta n
  F := F * k
devolver F`,
    },
    {
      id: 'cuenta-atras',
      titulo: 'Cuenta atrás',
      nivel: 1,
      d: 'Cuenta hacia atrás hasta 1.',
      aprende: 'con paso −1 un «para» baja, y «mostrar» enseña sin terminar.',
      firma: 'despegue(n)',
      tipo: 'texto',
      prueba: { n: '5' },
      espera: '¡Despegue!',
      codigo: `
para k desde n hasta 1 paso -1
  mostrar k
devolver "¡Despegue!"`,
    },
    {
      id: 'ahorro',
      titulo: '¿Cuándo se duplica un capital?',
      nivel: 2,
      d: 'Cuenta los años que tarda un capital en duplicarse a interés compuesto.',
      aprende: '«mientras» sirve cuando no sabes cuántas vueltas harán falta.',
      firma: 'duplica(interes)',
      tipo: 'entero',
      prueba: { interes: '5' },
      espera: 15,
      codigo: `
capital := 1000
n := 0
mientras capital < 2000
  capital := capital * (1 + interes / 100)
  n := n + 1
devolver n`,
    },
    {
      id: 'fibonacci',
      titulo: 'Sucesión de Fibonacci',
      nivel: 2,
      d: 'Calcula el término n de 1, 1, 2, 3, 5, 8…',
      aprende: '«repetir n veces» no necesita contador.',
      firma: 'fibonacci(n)',
      tipo: 'entero',
      prueba: { n: '20' },
      espera: 6765,
      codigo: `
a := 0
b := 1
repetir n veces
  c := a + b
  a := b
  b := c
devolver a`,
    },
    {
      id: 'cifras',
      titulo: '¿Cuántas cifras tiene?',
      nivel: 2,
      d: 'Cuenta las cifras de un número natural.',
      aprende: '«repetir… hasta que» da al menos una vuelta: el 0 también tiene una cifra.',
      firma: 'cifras(n)',
      tipo: 'entero',
      prueba: { n: '40502' },
      espera: 5,
      codigo: `
c := 0
repetir
  n := floor(n / 10)
  c := c + 1
hasta que n = 0
devolver c`,
    },
  ]),
  ...inArea('Anidados', [
    {
      id: 'triangulo',
      titulo: 'Un triángulo de asteriscos',
      nivel: 1,
      d: 'Dibuja un triángulo renglón a renglón.',
      aprende: 'el ciclo de dentro se repite entero en cada vuelta del de fuera.',
      firma: 'triangulo(n)',
      tipo: 'texto',
      prueba: { n: '5' },
      espera: '*****',
      codigo: `
para k desde 1 hasta n
  fila := ""
  repetir k veces
    fila := "{fila}*"
  mostrar fila
devolver fila`,
    },
    {
      id: 'tabla-multiplicar',
      titulo: 'La tabla de multiplicar',
      nivel: 2,
      d: 'Rellena una matriz con los productos de fila por columna.',
      aprende: 'dos ciclos recorren las filas y las columnas de una matriz.',
      firma: 'tabla(n)',
      tipo: 'matriz',
      prueba: { n: '3' },
      espera: '[[1, 2, 3], [2, 4, 6], [3, 6, 9]]',
      codigo: `
para i desde 1 hasta n
  para j desde 1 hasta n
    M[i, j] := i * j
devolver M`,
    },
    {
      id: 'dados',
      titulo: 'Dos dados',
      nivel: 2,
      d: 'Calcula la probabilidad de que dos dados sumen un total.',
      aprende: 'dos ciclos anidados recorren todas las parejas posibles.',
      firma: 'dados(total)',
      prueba: { total: '7' },
      espera: 0.166666666667,
      codigo: `
casos := 0
para a desde 1 hasta 6
  para b desde 1 hasta 6
    si a + b = total
      casos := casos + 1
devolver casos / 36`,
    },
    {
      id: 'ternas',
      titulo: 'Ternas pitagóricas',
      nivel: 3,
      d: 'Busca los triángulos rectángulos de lados enteros hasta n.',
      aprende: 'empezar cada ciclo donde va el anterior evita repetir casos.',
      firma: 'ternas(n)',
      tipo: 'entero',
      prueba: { n: '20' },
      espera: 6,
      codigo: `
halladas := 0
para a desde 1 hasta n
  para b desde a hasta n
    para c desde b hasta n
      si a^2 + b^2 = c^2
        mostrar "{a}, {b}, {c}"
        halladas := halladas + 1
devolver halladas`,
    },
  ]),
  ...inArea('Funciones con superpoderes', [
    {
      id: 'valor-por-defecto',
      titulo: 'Un valor por defecto',
      nivel: 1,
      d: 'Añade el IVA a un precio; si no dices cuál, el 21 %.',
      aprende: 'un parámetro con valor por defecto se puede dejar vacío.',
      firma: 'conIva(precio, iva = 21)',
      prueba: { precio: '200' },
      espera: 242,
      codigo: `
devolver precio * (1 + iva / 100)`,
    },
    {
      id: 'media-args',
      titulo: 'La media de cuantos quieras (*args)',
      nivel: 2,
      d: 'Calcula la media de cualquier cantidad de números.',
      aprende: 'un parámetro con * recoge todos los valores que sobran.',
      firma: 'promedio(*datos)',
      prueba: { datos: '4, 7, 9, 10' },
      espera: 7.5,
      codigo: `
S := 0
para cada x en datos
  S := S + x
devolver S / longitud(datos)`,
    },
    {
      id: 'auxiliar',
      titulo: 'Una función auxiliar',
      nivel: 2,
      d: 'Calcula el perímetro de un triángulo rectángulo a partir de sus catetos.',
      aprende: 'una tarjeta «función» da nombre a un cálculo, y sus argumentos pueden ir por nombre.',
      firma: 'perimetro(a, b)',
      prueba: { a: '3', b: '4' },
      espera: 12,
      codigo: `
función hipotenusa(x, y)
  devolver sqrt(x^2 + y^2)
devolver a + b + hipotenusa(a, y = b)`,
    },
    {
      id: 'opciones-kwargs',
      titulo: 'Argumentos con nombre (**kwargs)',
      nivel: 3,
      d: 'Enseña una ficha con los datos que le des y los cuenta.',
      aprende: 'un parámetro con ** recoge los argumentos con nombre que sobran.',
      firma: 'ficha(nombre, **datos)',
      tipo: 'entero',
      prueba: { nombre: '"Ana"', datos: 'edad = 16, curso = 4' },
      espera: 2,
      codigo: `
mostrar "Ficha de {nombre}"
n := 0
para cada dato en datos
  mostrar dato
  n := n + 1
devolver n`,
    },
    {
      id: 'hanoi',
      titulo: 'Las torres de Hanói',
      nivel: 3,
      d: 'Dice cómo mover una torre de n discos y cuenta los movimientos.',
      aprende: 'un programa puede llamarse a sí mismo si tiene un caso base.',
      firma: 'hanoi(n, origen = "A", destino = "C", apoyo = "B")',
      tipo: 'entero',
      prueba: { n: '3' },
      espera: 7,
      codigo: `
si n = 0
  devolver 0
antes := hanoi(n - 1, origen, apoyo, destino)
mostrar "disco {n}: de {origen} a {destino}"
devolver antes + 1 + hanoi(n - 1, apoyo, destino, origen)`,
    },
  ]),
]
