/** The import line of each module that a script may need, in the order in which they are written. */
export const IMPORTS = {
  cmath: 'import cmath',
  copy: 'import copy',
  math: 'import math',
  random: 'import random',
  statistics: 'import statistics',
  unicodedata: 'import unicodedata',
  numpy: 'import numpy as np',
}

/** What the calculator does and Python does not, as functions that a script carries with it. */
export const SUPPORT_FUNCTIONS = {
  normaliza: `def normaliza(texto):
    """El texto sin mayúsculas ni tildes."""
    letras = unicodedata.normalize("NFD", str(texto).lower())
    return "".join(c for c in letras if not unicodedata.combining(c))`,
  rango: `def rango(desde, hasta, paso=1):
    """Como range(), pero incluye el final y admite decimales."""
    vueltas = math.floor((hasta - desde) / paso + 1e-9) + 1
    return [desde + k * paso for k in range(vueltas)]`,
  pon: `def pon(lista, i, valor):
    """Guarda en la posición i (la primera es la 1); la lista crece con ceros."""
    lista.extend([0] * (i - len(lista)))
    lista[i - 1] = valor`,
  pon2: `def pon2(matriz, i, j, valor):
    """Guarda en la fila i y la columna j (desde 1); la matriz crece con ceros."""
    ancho = max(j, len(matriz[0]) if matriz else 0)
    matriz.extend([] for _ in range(i - len(matriz)))
    for fila in matriz:
        fila.extend([0] * (ancho - len(fila)))
    matriz[i - 1][j - 1] = valor`,
  raizn: `def raizn(x, n=2):
    """La raíz n-ésima; con n impar también es real la de un negativo."""
    return -((-x) ** (1 / n)) if x < 0 and n % 2 == 1 else x ** (1 / n)`,
  conjunto: `def conjunto(elementos):
    """Un conjunto escrito en orden, como en la calculadora."""
    orden = sorted(elementos, key=lambda e: (isinstance(e, str), e))
    return "{" + ", ".join(str(e) for e in orden) + "}" if orden else "∅"`,
}

/** Something that a script needs; `unidades` says that units were left out of it. */
export type Need = keyof typeof IMPORTS | keyof typeof SUPPORT_FUNCTIONS | 'unidades'
