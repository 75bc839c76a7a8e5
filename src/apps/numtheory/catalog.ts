import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOLS: [tab: string, name: string, signature: string, description: string, ...aliases: string[]][] = [
  [
    'Primos',
    'Test de primalidad',
    '2^89−1',
    'Decide si un entero grande es primo, con las rondas de Miller-Rabin.',
    'Fermat',
    'Carmichael',
  ],
  [
    'Primos',
    'Factorización con Pollard rho',
    '2^64+1',
    'Descompone un entero grande en primos y muestra cómo.',
    'factores primos',
  ],
  [
    'Primos',
    'Funciones aritméticas',
    'τ, σ, φ, μ, λ',
    'Divisores de un número, y si es perfecto, abundante o amigo de otro.',
    'Euler',
    'Möbius',
  ],
  [
    'Primos',
    'Criba de Eratóstenes',
    'N ≤ 400',
    'La criba animada, los primos de un intervalo, el n-ésimo y π(x).',
    'contar primos',
  ],
  [
    'MCD',
    'Algoritmo de Euclides',
    'a·s + b·t = mcd(a, b)',
    'MCD y MCM con sus divisiones, y la identidad de Bézout.',
    'Bézout',
  ],
  [
    'MCD',
    'Ecuación diofántica',
    'ax + by = c',
    'Solución general en enteros, y las soluciones no negativas.',
  ],
  [
    'Modular',
    'Aritmética modular',
    'a^b mod m',
    'Inversos, potencias, órdenes, raíces primitivas y raíces cuadradas módulo m.',
    'Jacobi',
    'Legendre',
  ],
  [
    'Modular',
    'Teorema chino del resto',
    'x ≡ aᵢ (mod mᵢ)',
    'Resuelve un sistema de congruencias, sean o no coprimos los módulos.',
    'congruencias',
  ],
  [
    'Clásicos',
    'Problemas clásicos de enteros',
    'x² − Dy² = 1',
    'Ecuación de Pell, ternas pitagóricas, Fibonacci, particiones y criterios de divisibilidad.',
    'Pell',
    'Lucas',
  ],
  [
    'Bases',
    'Bases y bits',
    '255.625 → base 2',
    'Cambio de base con decimales, operaciones bit a bit y complemento a dos.',
    'binario',
    'hexadecimal',
  ],
  [
    'Bases',
    'IEEE 754',
    '0.1',
    'Los bits de un número en coma flotante, su valor exacto y su error de redondeo.',
    'coma flotante',
  ],
  [
    'Cripto',
    'RSA y Diffie–Hellman',
    'c = m^e mod n',
    'Genera claves, cifra, descifra, firma y acuerda un secreto, paso a paso.',
    'criptografía',
  ],
  [
    'Cripto',
    'Código de Hamming',
    '1011 → 0110011',
    'Añade bits de paridad a unos datos y corrige un bit erróneo.',
    'paridad',
    'síndrome',
  ],
]

export default [
  {
    kind: 'app',
    description:
      'Primos, factores, congruencias, bases, coma flotante y criptografía con enteros de cualquier tamaño.',
    aliases: ['aritmética', 'números primos'],
  },
  ...TOOLS.map(
    ([tab, name, signature, description, ...aliases]) =>
      ({
        kind: 'herramienta',
        category: 'discreta',
        sub: 'numeros',
        tab,
        name,
        signature,
        description,
        aliases,
      }) as const,
  ),
] satisfies CatalogRecord[]
