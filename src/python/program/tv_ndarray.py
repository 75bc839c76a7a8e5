"""The arrays of the stand-in for NumPy: truth values, integers or reals, in any number of dimensions.

What it does, it does as NumPy would; everything else is refused."""

import itertools
import math
import operator
from numbers import Integral, Real

KINDS = [bool, int, float]


def lacking(what, kind=NotImplementedError):
    return kind(f'El sustituto reducido de NumPy no incluye {what}.')


def array(values, dtype=None):
    """Un vector o una matriz a partir de una lista, o de una lista de filas."""
    shape, flat = _flatten(values)
    if dtype not in (None, *KINDS):
        raise lacking('ese tipo de datos')
    return ndarray.of(flat, shape, dtype or (values.dtype if isinstance(values, ndarray) else None))


def elementwise(operation, *operands, dtype=None):
    """Applies the operation across operands whose shapes fit together; numbers alone give a number."""
    arrays = [array(operand) for operand in operands]
    rank = max(a.ndim for a in arrays)
    shapes = [(1,) * (rank - a.ndim) + a.shape for a in arrays]
    sizes = [set(lengths) - {1} or {1} for lengths in zip(*shapes)]
    if any(len(size) > 1 for size in sizes):
        raise ValueError(f'Las formas {" y ".join(str(a.shape) for a in arrays)} no son compatibles.')
    shape = tuple(size.pop() for size in sizes)
    columns = [
        [a._cells[at] for at in _places(own, [range(n) if m > 1 else [0] * n for m, n in zip(own, shape)])]
        for a, own in zip(arrays, shapes)
    ]
    kind = dtype or max((a.dtype for a in arrays), key=KINDS.index)
    return ndarray.of(map(operation, *columns), shape, kind)._or_number()


class ndarray:
    """A view of `_cells`: `_at` holds the places of its elements, row after row. Slices share their cells."""

    def __init__(self, cells, at, shape, dtype):
        vars(self).update(_cells=cells, _at=at, shape=shape, dtype=dtype, ndim=len(shape), size=len(at))

    @staticmethod
    def of(values, shape, dtype=None):
        values = list(values)
        dtype = dtype or max(map(_kind, values), key=KINDS.index, default=float)
        return ndarray([_stored(value, dtype) for value in values], range(len(values)), tuple(shape), dtype)

    @property
    def flat(self):
        return tuple(self._cells[at] for at in self._at)

    @property
    def T(self):
        places = itertools.product(*map(range, self.shape[::-1]))
        return self._view([_places(self.shape, [[i] for i in place[::-1]])[0] for place in places], self.shape[::-1])

    def tolist(self):
        return [row.tolist() for row in self] if self.ndim > 1 else list(self.flat) if self.ndim else self.flat[0]

    def copy(self):
        return array(self)

    def sum(self, axis=None):
        return self._reduce(sum, axis)

    def mean(self, axis=None):
        return self._reduce(lambda values: sum(values) / len(values), axis)

    def min(self, axis=None):
        return self._reduce(lambda values: math.nan if any(v != v for v in values) else min(values), axis)

    def max(self, axis=None):
        return self._reduce(lambda values: math.nan if any(v != v for v in values) else max(values), axis)

    def dot(self, other):
        return self @ other

    def __matmul__(self, other):
        other = array(other)
        if not {self.ndim, other.ndim} <= {1, 2} or bool in (self.dtype, other.dtype):
            raise lacking('este producto')
        if self.shape[-1] != other.shape[0]:
            raise ValueError(f'No se pueden multiplicar las formas {self.shape} y {other.shape}.')
        rows, columns = (a.tolist() if a.ndim == 2 else [a.flat] for a in (self, other.T))
        products = [sum(map(operator.mul, row, column)) for row in rows for column in columns]
        return ndarray.of(products, self.shape[:-1] + other.shape[1:])._or_number()

    def __rmatmul__(self, other):
        return array(other) @ self

    def __getitem__(self, key):
        return self._select(key)._or_number()

    def __setitem__(self, key, values):
        target = self._select(key)
        spread = array(elementwise(lambda _, value: value, target, values, dtype=self.dtype))
        if spread.shape != target.shape:
            raise ValueError(f'Esos valores no caben en la forma {target.shape}.')
        for at, value in zip(target._at, spread.flat):
            self._cells[at] = value

    def __len__(self):
        return self.shape[0]

    def __iter__(self):
        return (self[i] for i in range(len(self)))

    def __contains__(self, value):
        return any((self == value).flat)

    def __bool__(self):
        if self.size != 1:
            raise ValueError('Un array de varios elementos no es verdadero ni falso.')
        return bool(self.flat[0])

    def __neg__(self):
        return self * -1

    def __abs__(self):
        return elementwise(abs, self)

    def __getattr__(self, name):
        raise lacking(f'«{name}»', AttributeError)

    def __setattr__(self, name, value):
        raise lacking(f'cambiar «{name}»', AttributeError)

    def __str__(self):
        return self._text(' ', 0)

    def __repr__(self):
        return f'array({self._text(", ", 6)})'

    def _view(self, positions, shape):
        return ndarray(self._cells, [self._at[position] for position in positions], shape, self.dtype)

    def _or_number(self):
        return self if self.ndim else self.flat[0]

    def _select(self, key):
        keys = key if isinstance(key, tuple) else (key,)
        if not all(type(k) in (int, slice) for k in keys):
            raise lacking('índices que no sean enteros o tramos')
        if len(keys) > self.ndim:
            raise IndexError('Hay más índices que dimensiones.')
        picks = [range(n)[k] for n, k in itertools.zip_longest(self.shape, keys, fillvalue=slice(None))]
        shape = tuple(len(pick) for pick in picks if isinstance(pick, range))
        return self._view(_places(self.shape, [p if isinstance(p, range) else [p] for p in picks]), shape)

    def _reduce(self, fold, axis):
        if axis is None or self.ndim == 1 and axis in (0, -1):
            return fold(self.flat)
        if self.ndim != 2 or axis not in (0, 1, -1):
            raise lacking('ese eje')
        return array([fold(line.flat) for line in (self if axis else self.T)])

    def _text(self, gap, indent):
        texts = _real_texts(self.flat) if self.dtype is float else list(map(str, self.flat))
        width = 5 if self.dtype is bool else max(map(len, texts), default=0)
        parts = [text.rjust(width) for text in texts]
        for depth, length in reversed(list(enumerate(self.shape))):
            joint = gap if depth == self.ndim - 1 else gap.strip() + '\n' * (self.ndim - 1 - depth) + ' ' * (indent + depth + 1)
            parts = [f'[{joint.join(parts[i : i + length])}]' for i in range(0, len(parts), length or 1)]
        return parts[0] if parts else '[]'


def _flatten(values):
    if isinstance(values, ndarray):
        return values.shape, values.flat
    if not isinstance(values, (list, tuple, range)):
        _kind(values)
        return (), [values]
    parts = [_flatten(value) for value in values]
    shapes = {shape for shape, _ in parts} or {()}
    if len(shapes) > 1:
        raise ValueError('Todas las filas deben tener la misma longitud.')
    return (len(parts), *shapes.pop()), [value for _, flat in parts for value in flat]


def _kind(value):
    if type(value) not in KINDS:
        is_exact = isinstance(value, (Integral, Real))
        raise lacking(f'arrays de {type(value).__name__}' + (': conviértelos con float(…)' if is_exact else ''))
    return type(value)


def _stored(value, dtype):
    if dtype is int and not -(2**63) <= value < 2**63:
        raise OverflowError('Un array de enteros no admite números de más de 64 bits.')
    return dtype(value)


def _places(shape, picks):
    """The positions, row after row, of the elements whose indices are picked on each axis."""
    positions = [0]
    for length, pick in zip(shape, picks):
        positions = [position * length + i for position in positions for i in pick]
    return positions


def _real_texts(values):
    """Up to eight decimals, aligned at the point; with powers of ten where the sizes are far apart."""
    sizes = [abs(value) for value in values if value and math.isfinite(value)] or [1]
    is_wide = max(sizes) >= 1e8 or min(sizes) < 1e-4 or max(sizes) > 1000 * min(sizes)
    texts = [format(value, '.8e' if is_wide else '.8f') for value in values]
    decimals = max((len(text.partition('.')[2][:8].rstrip('0')) for text in texts), default=0)
    if is_wide:
        return [format(value, f'#.{decimals}e') for value in values]
    return [text.rstrip('0').ljust(len(text) - 8 + decimals) if '.' in text else text for text in texts]


def _divide(a, b):
    return a / b if b else math.nan if not a or a != a else math.copysign(math.inf, a) * math.copysign(1, b)


def _power(base, exponent):
    if isinstance(base, int) and isinstance(exponent, int) and exponent < 0:
        raise ValueError('Un array de enteros no se puede elevar a un entero negativo.')
    power = base**exponent
    return math.nan if isinstance(power, complex) else power


def _define(name, operation, dtype=None):
    def apply(a, b):
        if name not in ('add', 'mul') and not dtype and array(a).dtype is array(b).dtype is bool:
            raise lacking('esta operación entre valores lógicos')
        return elementwise(operation, a, b, dtype=dtype)

    def in_place(self, other):
        result = apply(self, other)
        if result.dtype is not self.dtype:
            raise TypeError('El resultado no cabe en un array de enteros: créalo con dtype=float.')
        self[:] = result
        return self

    setattr(ndarray, f'__{name}__', apply)
    if dtype is not bool:
        setattr(ndarray, f'__r{name}__', lambda self, other: apply(other, self))
        setattr(ndarray, f'__i{name}__', in_place)


for _name in ('add', 'sub', 'mul', 'floordiv', 'mod'):
    _define(_name, getattr(operator, _name))
for _name in ('eq', 'ne', 'lt', 'le', 'gt', 'ge'):
    _define(_name, getattr(operator, _name), bool)
_define('truediv', _divide, float)
_define('pow', _power)
