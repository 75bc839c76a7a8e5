/*
 * Supplies the examples on whole numbers and on texts and lists. Vectors are counted from 1 in
 * this language: `v[1]` is the first element, and the binary search can use 0 to say "not found".
 * Lists in `prueba` are written as source text, such as `[3, 17, 8, 12]`, and vector results in
 * `espera` use the same bracketed form with a space after each comma, because the test compares
 * strings. The vowel and palindrome examples also depend on comparisons of text that ignore case
 * and accents, which is how "é" counts as "e" and "A" equals "a".
 */
import { inArea } from './example.ts'

/**
 * Euclid's remainders for 1071 and 462 are 147, 21 and 0, leaving 21; `r` is saved before `a` is
 * overwritten. For 45 the bits come out as 1, 0, 1, 1, 0, 1 and are put in front, giving 101101.
 * Factoring raises `d` only when it doesn't divide, so 360 yields 2 three times and then 3 twice.
 * Searching for 13 looks at position 4, finds 7, moves `a` to 5 and hits position 6. Each bubble
 * pass leaves its largest value at position n, so the next pass can stop one earlier, and a pass
 * without swaps ends the sort.
 */
export const numbersAndLists = [
  ...inArea('Números', [
    {
      id: 'divisores',
      titulo: 'Los divisores de un número',
      nivel: 1,
      d: 'Hace la lista de los divisores de n.',
      aprende: 'un vector crece solo al guardar en una posición nueva.',
      firma: 'divisores(n)',
      tipo: 'vector',
      prueba: { n: '36' },
      espera: '[1, 2, 3, 4, 6, 9, 12, 18, 36]',
      codigo: `
c := 0
para d desde 1 hasta n
  si n mod d = 0
    c := c + 1
    v[c] := d
devolver v`,
    },
    {
      id: 'es-primo',
      titulo: '¿Es primo?',
      nivel: 2,
      d: 'Dice si un número es primo probando divisores hasta su raíz.',
      aprende: '«devolver» termina el programa aunque esté dentro de un ciclo.',
      firma: 'esPrimo(n)',
      tipo: 'logico',
      prueba: { n: '97' },
      espera: 'verdadero',
      codigo: `
si n < 2
  devolver falso
para d desde 2 hasta sqrt(n)
  si n mod d = 0
    devolver falso
devolver verdadero`,
    },
    {
      id: 'euclides',
      titulo: 'Algoritmo de Euclides',
      nivel: 2,
      d: 'Calcula el máximo común divisor con restos sucesivos.',
      aprende: 'la traza enseña cómo bajan los restos hasta 0.',
      firma: 'euclides(a, b)',
      tipo: 'entero',
      prueba: { a: '1071', b: '462' },
      espera: 21,
      codigo: `
mientras b ≠ 0
  r := a mod b
  a := b
  b := r
devolver a`,
    },
    {
      id: 'binario',
      titulo: 'De decimal a binario',
      nivel: 2,
      d: 'Escribe un número natural en base 2.',
      aprende: 'los restos salen del último al primero, así que se pegan por delante.',
      firma: 'binario(n)',
      tipo: 'texto',
      prueba: { n: '45' },
      espera: '101101',
      codigo: `
bits := ""
repetir
  bits := "{n mod 2}{bits}"
  n := floor(n / 2)
hasta que n = 0
devolver bits`,
    },
    {
      id: 'factores-primos',
      titulo: 'Factores primos',
      nivel: 3,
      d: 'Descompone un número mayor que 1 en factores primos.',
      aprende: '«continuar» salta a la vuelta siguiente.',
      firma: 'factores(n)',
      tipo: 'vector',
      prueba: { n: '360' },
      espera: '[2, 2, 2, 3, 3, 5]',
      codigo: `
d := 2
c := 0
mientras n > 1
  si n mod d ≠ 0
    d := d + 1
    continuar
  c := c + 1
  v[c] := d
  n := floor(n / d)
devolver v`,
    },
  ]),
  ...inArea('Textos y listas', [
    {
      id: 'vocales',
      titulo: 'Contar vocales',
      nivel: 1,
      d: 'Cuenta las vocales de un texto.',
      aprende: '«para cada» toma las letras de un texto una a una.',
      firma: 'vocales(frase)',
      tipo: 'entero',
      prueba: { frase: '"Murciélago"' },
      espera: 5,
      codigo: `
n := 0
para cada letra en frase
  según letra
    caso "a", "e", "i", "o", "u"
      n := n + 1
devolver n`,
    },
    {
      id: 'maximo',
      titulo: 'El mayor de una lista',
      nivel: 1,
      d: 'Busca el mayor elemento de un vector.',
      aprende: 'se guarda el mejor hasta ahora y se cambia cuando aparece otro mejor.',
      firma: 'maximo(v)',
      prueba: { v: '[3, 17, 8, 12]' },
      espera: 17,
      codigo: `
mejor := v[1]
para cada x en v
  si x > mejor
    mejor := x
devolver mejor`,
    },
    {
      id: 'palindromo',
      titulo: '¿Es un palíndromo?',
      nivel: 2,
      d: 'Dice si una frase se lee igual al revés.',
      aprende: 'un texto se construye letra a letra, por delante o por detrás.',
      firma: 'palindromo(frase)',
      tipo: 'logico',
      prueba: { frase: '"Anita lava la tina"' },
      espera: 'verdadero',
      codigo: `
ida := ""
vuelta := ""
para cada letra en frase
  si letra ≠ " "
    ida := "{ida}{letra}"
    vuelta := "{letra}{vuelta}"
devolver ida = vuelta`,
    },
    {
      id: 'busqueda-binaria',
      titulo: 'Búsqueda binaria',
      nivel: 3,
      d: 'Da la posición de x en un vector ordenado, o 0 si no está.',
      aprende: 'mirar en el centro descarta la mitad en cada vuelta.',
      firma: 'busca(v, x)',
      tipo: 'entero',
      prueba: { v: '[2, 3, 5, 7, 11, 13, 17]', x: '13' },
      espera: 6,
      codigo: `
a := 1
b := longitud(v)
mientras a ≤ b
  c := floor((a + b) / 2)
  si v[c] = x
    devolver c
  si no, si v[c] < x
    a := c + 1
  si no
    b := c - 1
devolver 0`,
    },
    {
      id: 'burbuja',
      titulo: 'Ordenar por burbuja',
      nivel: 3,
      d: 'Ordena un vector intercambiando vecinos.',
      aprende: '«romper» sale del ciclo en cuanto una pasada no cambia nada.',
      firma: 'burbuja(v)',
      tipo: 'vector',
      prueba: { v: '[5, 1, 4, 2, 8]' },
      espera: '[1, 2, 4, 5, 8]',
      codigo: `
para n desde longitud(v) hasta 2 paso -1
  cambios := 0
  para k desde 1 hasta n - 1
    si v[k] > v[k + 1]
      aux := v[k]
      v[k] := v[k + 1]
      v[k + 1] := aux
      cambios := cambios + 1
  si cambios = 0
    romper
devolver v`,
    },
  ]),
]
