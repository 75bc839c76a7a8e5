"""Sustituto reducido de NumPy: vectores, matrices, sistemas lineales y ajustes."""

# What a program gets for `import numpy` where the real one could not be shipped.
import builtins as _builtins
import math as _math
from fractions import Fraction as _Fraction

import tv_ndarray as _arrays
from tv_ndarray import array, ndarray

pi, e, inf, nan = _math.pi, _math.e, _math.inf, _math.nan


def __getattr__(name):
    raise _arrays.lacking(f'«{name}»', AttributeError if name.startswith('__') else NotImplementedError)


def zeros(shape, dtype=float):
    """Un array de ceros."""
    shape = (shape,) if isinstance(shape, int) else shape
    return ndarray.of([0] * _math.prod(shape), shape, dtype)


def ones(shape, dtype=float):
    """Un array de unos."""
    return zeros(shape, dtype) + True


def eye(n):
    """La matriz identidad de orden n."""
    return array([[i == j for j in range(n)] for i in range(n)], float)


def arange(start, stop=None, step=1):
    """De start a stop, sin llegar, a saltos de step."""
    if stop is None:
        start, stop = 0, start
    values = [start + i * (start + step - start) for i in range(_math.ceil((stop - start) / step))]
    return array(values, type(start + stop + step))


def linspace(start, stop, num=50):
    """num valores a distancias iguales, de start a stop."""
    if num < 2:
        return array([start] * num, float)
    return array([start + i * ((stop - start) / (num - 1)) for i in range(num - 1)] + [stop], float)


def sum(a, axis=None):
    """La suma de los elementos."""
    return array(a).sum(axis)


def mean(a, axis=None):
    """La media de los elementos."""
    return array(a).mean(axis)


def dot(a, b):
    """El producto escalar, o el de matrices."""
    return array(a) @ b


def allclose(a, b, rtol=1e-5, atol=1e-8):
    """Si todos los elementos coinciden, salvo por el redondeo."""

    def close(x, y):
        return x == y or _math.isfinite(y) and _builtins.abs(x - y) <= atol + rtol * _builtins.abs(y)

    return all(array(_arrays.elementwise(close, a, b, dtype=bool)).flat)


def polyfit(x, y, deg):
    """Los coeficientes del polinomio de mínimos cuadrados, del de mayor grado al término independiente."""
    x, y = array(x), array(y)
    if x.ndim != 1 or x.shape != y.shape:
        raise TypeError('x e y deben ser dos listas de la misma longitud.')
    if len(set(x.flat)) <= deg:
        raise ValueError(f'Un ajuste de grado {deg} necesita al menos {deg + 1} valores distintos de x.')
    points = [(_Fraction(a), _Fraction(b)) for a, b in zip(x.flat, y.flat)]
    powers = range(deg, -1, -1)
    normal = [[_builtins.sum(a ** (i + j) for a, _ in points) for j in powers] for i in powers]
    sides = [[_builtins.sum(a**i * b for a, b in points)] for i in powers]
    return array([float(value) for (value,) in _eliminate(normal, sides)[1]])


def polyval(p, x):
    """El valor en x del polinomio de coeficientes p."""
    x = _arrays.elementwise(lambda same: same, x)
    value = x * 0
    for coefficient in p:
        value = value * x + coefficient
    return value


def _on_each(function):
    return lambda x: _arrays.elementwise(function, x, dtype=float)


sqrt, exp, log, sin, cos, tan = map(_on_each, (_math.sqrt, _math.exp, _math.log, _math.sin, _math.cos, _math.tan))


def abs(x):
    """El valor absoluto de cada elemento."""
    return _arrays.elementwise(_builtins.abs, x)


class _Linalg:
    """Determinantes, inversas y sistemas lineales."""

    class LinAlgError(ValueError):
        pass

    def det(self, a):
        """El determinante."""
        rows = self._square(a)
        return float(_eliminate(rows, [[] for _ in rows])[0])

    def inv(self, a):
        """La matriz inversa."""
        return self.solve(a, eye(len(a)))

    def solve(self, a, b):
        """La solución x de a @ x = b."""
        rows, b = self._square(a), array(b)
        if b.ndim not in (1, 2) or len(b) != len(rows):
            raise ValueError('Hace falta un término independiente por cada fila de la matriz.')
        determinant, solution = _eliminate(rows, [array(side).flat for side in b])
        if not determinant or _is_singular_but_for_rounding(rows):
            raise self.LinAlgError('La matriz es singular.')
        return ndarray.of([value for row in solution for value in row], b.shape, float)

    def _square(self, a):
        a = array(a)
        if a.ndim != 2 or a.shape[0] != a.shape[1]:
            raise self.LinAlgError('La matriz debe ser cuadrada.')
        return a.tolist()

    def __getattr__(self, name):
        return __getattr__(name if name.startswith('__') else f'linalg.{name}')


linalg = _Linalg()


def _is_singular_but_for_rounding(rows):
    """Whether the last bits of the entries decide the determinant, as in the rows 0.1 0.2 0.3, 0.4 0.5 0.6, 0.7 0.8 0.9."""
    inverse = _eliminate(rows, eye(len(rows)).tolist())[1]
    terms = (_Fraction(value) * inverse[j][i] for i, row in enumerate(rows) for j, value in enumerate(row))
    return _builtins.sum(map(_builtins.abs, terms)) > 2**52


def _eliminate(matrix, sides):
    """The determinant and, unless it is zero, the solutions: by Gauss and Jordan in fractions, so without rounding."""
    rows = [[_Fraction(value) for value in (*row, *side)] for row, side in zip(matrix, sides)]
    determinant = 1
    for i in range(len(rows)):
        at = next((k for k in range(i, len(rows)) if rows[k][i]), None)
        if at is None:
            return 0, None
        rows[i], rows[at] = rows[at], rows[i]
        determinant *= rows[i][i] if at == i else -rows[i][i]
        pivot = [value / rows[i][i] for value in rows[i]]
        rows = [pivot if k == i else [a - row[i] * b for a, b in zip(row, pivot)] for k, row in enumerate(rows)]
    return determinant, [row[len(rows) :] for row in rows]
