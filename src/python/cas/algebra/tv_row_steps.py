"""Elimination by rows, told stage by stage: zeros under each pivot, pivots equal to 1, zeros above them."""

import sympy as sp
from sympy import S

from tv_core import factor_latex, step, to_latex as L
from tv_measure import vanishes

ORDINALS = ('primer', 'segundo', 'tercer', 'cuarto', 'quinto', 'sexto', 'séptimo', 'octavo', 'noveno', 'décimo')


class RowReduction:
    """A matrix on its way to echelon form. `split` is the number of columns left of the bar of an augmented matrix."""

    def __init__(self, matrix, split=None):
        self.original = sp.ImmutableMatrix(matrix)
        self.rows = [[_tested(entry) for entry in row] for row in matrix.tolist()]
        self.order = list(range(matrix.rows))  # where each row stood at first
        self.columns = matrix.cols
        self.split = matrix.cols if split is None else split
        self.pivots = []
        self.steps = []
        self.swaps = 0

    @property
    def matrix(self):
        return sp.ImmutableMatrix(self.rows)

    @property
    def rank(self):
        return len(self.pivots)

    @property
    def minor(self):
        """The entries of the original matrix in the rows and columns of the pivots."""
        return self.original.extract(sorted(self.order[: self.rank]), self.pivots)

    def to_echelon(self, whole_numbers=True):
        """Zeros under the pivots. With `whole_numbers` rows may be multiplied to keep fractions away; a determinant forbids it."""
        for column in range(self.split):
            top = self.rank
            if top == len(self.rows):
                break
            having = [i for i in range(top, len(self.rows)) if self.rows[i][column] != 0]
            if not having:
                continue
            chosen = min(having, key=lambda i: (self._cost(self.rows[i][column]), i))
            if (
                whole_numbers is False
                and not self.rows[having[0]][column].free_symbols
                and having[0] == top
                and self._cost(self.rows[top][column]) < 2
            ):
                chosen = top
            operations = []
            if chosen != top:
                self.rows[top], self.rows[chosen] = self.rows[chosen], self.rows[top]
                self.order[top], self.order[chosen] = self.order[chosen], self.order[top]
                self.swaps += 1
                self._tell(
                    'Intercambiar filas',
                    [rf'F_{{{top + 1}}} \leftrightarrow F_{{{chosen + 1}}}'],
                    'Interesa un pivote sencillo y distinto de 0.',
                )
            head = self.rows[top][column]
            for i in range(top + 1, len(self.rows)):
                if self.rows[i][column] != 0:
                    operations.append(self._clear(i, top, column, head, whole_numbers))
            self.pivots.append(column)
            if operations:
                why = (
                    'Sumar a una fila un múltiplo de otra no cambia las soluciones del sistema.'
                    if whole_numbers
                    else ('Sumar a una fila un múltiplo de otra no cambia el determinante.')
                )
                self._tell(
                    f'Ceros bajo el {_ordinal(self.rank)} pivote',
                    operations,
                    why if not any(s.get('why') == why for s in self.steps) else None,
                )
        return self

    def to_reduced(self):
        """Pivots equal to 1, and zeros above them."""
        operations = []
        for i, column in enumerate(self.pivots):
            head = self.rows[i][column]
            if head != 1:
                self.rows[i] = [_tidied(entry / head) for entry in self.rows[i]]
                operations.append(_scaled(1 / head, i))
        if operations:
            self._tell('Pivote igual a 1' if len(operations) == 1 else 'Pivotes iguales a 1', operations)
        together = []
        for top in range(self.rank - 1, 0, -1):
            column = self.pivots[top]
            operations = [self._clear(i, top, column, S.One, False) for i in range(top) if self.rows[i][column] != 0]
            together += operations
            if operations and self.rank < 4:
                self._tell(f'Ceros sobre el {_ordinal(top + 1)} pivote', operations)
        if together and self.rank >= 4:
            self._tell(
                'Ceros sobre los pivotes',
                together,
                'Se empieza por el último pivote, y cada fila usada queda ya terminada.',
            )
        return self

    def _cost(self, value):
        if value.free_symbols:
            return 5
        return 0 if abs(value) == 1 else 1 if value.is_Integer else 2

    def _clear(self, i, top, column, head, whole_numbers):
        here = self.rows[i][column]
        times, scale = sp.cancel(here / head), S.One
        if whole_numbers and times.is_Rational and times.q > 1:
            scale, times = S(times.q), S(times.p)
        self.rows[i] = [_tested(_tidied(scale * a - times * b)) for a, b in zip(self.rows[i], self.rows[top])]
        return _combined(scale, i, times, top)

    def _tell(self, title, operations, why=None):
        if len(operations) == 1:
            arrow = rf'\xrightarrow{{{operations[0]}}}'
        elif len(operations) == 2:
            arrow = rf'\xrightarrow[{operations[1]}]{{{operations[0]}}}'
        else:
            arrow = r'\xrightarrow{\substack{' + r'\\'.join(operations) + '}}'
        self.steps.append(step(title, arrow + self.latex(), why))

    def latex(self):
        if self.split == self.columns:
            return L(self.matrix)
        bars = 'c' * self.split + '|' + 'c' * (self.columns - self.split)
        lines = r' \\ '.join(' & '.join(L(entry) for entry in row) for row in self.rows)
        return rf'\left(\begin{{array}}{{{bars}}}{lines}\end{{array}}\right)'


def reduced_with_minor(matrix):
    """The reduced form, and the minor that must not be 0 for it to be that."""
    work = RowReduction(matrix).to_echelon().to_reduced()
    return work.matrix, work.minor


def _tidied(entry):
    if entry.is_Rational:
        return entry
    return sp.cancel(entry) if entry.free_symbols else sp.expand(sp.radsimp(sp.cancel(entry)))


def _tested(entry):
    """A pivot is not 0 only once numbers have said so: sen² t + cos² t − 1 looks like none."""
    return S.Zero if vanishes(entry) else entry


def _ordinal(place):
    return ORDINALS[place - 1] if place <= len(ORDINALS) else f'{place}.º'


def _scaled(factor, row):
    name = f'F_{{{row + 1}}}'
    return {1: name, -1: f'-{name}'}.get(factor, f'{factor_latex(factor) if factor.is_Add else L(factor)} {name}')


def _combined(scale, i, times, top):
    first = _scaled(scale, i)
    size = -times if times.could_extract_minus_sign() else times
    return f'{first} {"+" if size != times else "-"} {_scaled(size, top)}'
