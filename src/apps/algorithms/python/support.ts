/** The import line of each module that a script may need, in the order in which they are written. */
export const IMPORTS = {
  cmath: 'import cmath',
  copy: 'import copy',
  math: 'import math',
  operator: 'import operator',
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
  raiz2: `def raiz2(x):
    """La raíz cuadrada; la de un negativo es imaginaria, y math.sqrt() la rechaza."""
    return x**0.5 if isinstance(x, complex) else math.sqrt(x) if x >= 0 else math.sqrt(-x) * 1j`,
  raizn: `def raizn(x, n=2):
    """La raíz n-ésima; con n impar también es real la de un negativo."""
    return -((-x) ** (1 / n)) if x < 0 and n % 2 == 1 else x ** (1 / n)`,
  redondea: `def redondea(x, cifras=0):
    """Aleja los .5 del cero, como la calculadora; round() los lleva al par."""
    entero = math.floor(abs(x) * 10**cifras + 0.5 + 1e-9) * (-1 if x < 0 else 1)
    return entero / 10**cifras if cifras else entero`,
  opera: `def opera(a, signo, b):
    """Una cuenta elemento a elemento; en Python, «+» une dos listas y «*» las repite."""
    if isinstance(a, list) and isinstance(b, list):
        return [opera(x, signo, y) for x, y in zip(a, b, strict=True)]
    if isinstance(a, list):
        return [opera(x, signo, b) for x in a]
    if isinstance(b, list):
        return [opera(a, signo, y) for y in b]
    return {"+": operator.add, "-": operator.sub, "*": operator.mul,
            "/": operator.truediv, "//": operator.floordiv, "%": operator.mod, "**": operator.pow}[signo](a, b)`,
  multiplica: `def multiplica(a, b):
    """El producto de dos matrices, o de una matriz y un vector: filas por columnas."""
    if not (isinstance(a, list) and isinstance(b, list)):
        return opera(a, "*", b)
    if isinstance(a[0], list):
        return [multiplica(fila, b) for fila in a]
    if isinstance(b[0], list):
        return [multiplica(a, list(columna)) for columna in zip(*b)]
    return sum(opera(a, "*", b))`,
  eleva: `def eleva(matriz, n):
    """Una matriz multiplicada por sí misma n veces; con n negativo, su inversa."""
    if n < 0:
        import numpy as np
        return eleva(np.linalg.inv(matriz).tolist(), -n)
    potencia = [[int(i == j) for j in range(len(matriz))] for i in range(len(matriz))]
    for _ in range(n):
        potencia = multiplica(potencia, matriz)
    return potencia`,
  identidad: `def identidad(n):
    """La matriz de orden n con unos en la diagonal."""
    return [[int(i == j) for j in range(n)] for i in range(n)]`,
  vectorial: `def vectorial(u, v):
    """El producto vectorial de dos vectores del espacio."""
    return [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]`,
  rango_matriz: `def rango_matriz(matriz):
    """El número de filas independientes, por el método de Gauss."""
    filas = [[e / max(map(abs, fila)) for e in fila] for fila in matriz if any(fila)]
    pivotes = 0
    for j in range(len(matriz[0])):
        filas.sort(key=lambda fila: abs(fila[j]))
        if filas and abs(filas[-1][j]) > 1e-12:
            pivote = filas.pop()
            filas = [[e - p * fila[j] / pivote[j] for e, p in zip(fila, pivote)] for fila in filas]
            pivotes += 1
    return pivotes`,
  conjunto: `def conjunto(elementos):
    """Un conjunto escrito en orden, como en la calculadora."""
    orden = sorted(elementos, key=lambda e: (isinstance(e, str), e))
    return "{" + ", ".join(str(e) for e in orden) + "}" if orden else "∅"`,
}

/** What a support function itself stands on. */
export const PREREQUISITES: Partial<Record<Need, Need>> = {
  normaliza: 'unicodedata',
  rango: 'math',
  raiz2: 'math',
  redondea: 'math',
  opera: 'operator',
  multiplica: 'opera',
  eleva: 'multiplica',
}

/** Something that a script needs; `unidades` says that units were left out of it. */
export type Need = keyof typeof IMPORTS | keyof typeof SUPPORT_FUNCTIONS | 'unidades'
