"""Determinants and the ways to tell them: diagonals, Sarrus, expansion by a row, or a triangle of zeros."""

import sympy as sp
from sympy.polys.matrices import DomainMatrix

from tv_board import equal
from tv_core import UserError, factor_latex, step, to_latex as L
from tv_forms import unite_squares
from tv_measure import vanishes
from tv_row_steps import RowReduction

# Larger matrices are still computed, but nobody reads their steps.
LARGEST_TOLD = 5


def over_fractions(matrix):
    return DomainMatrix.from_Matrix(matrix).to_field()


def determinant(matrix):
    if matrix.free_symbols or any(not entry.is_Rational for entry in matrix):
        found = matrix.det(method='berkowitz')
        if vanishes(found):
            return sp.S.Zero
        found = unite_squares(found)
        return (
            sp.factor(found)
            if found.free_symbols and len(matrix.free_symbols) > 1
            else sp.expand(found) if found.free_symbols else sp.radsimp(sp.expand(found))
        )
    domain = over_fractions(matrix)
    return domain.domain.to_sympy(domain.det())


def bars(matrix):
    return (
        r'\begin{vmatrix}'
        + r' \\ '.join(' & '.join(L(entry) for entry in matrix.row(i)) for i in range(matrix.rows))
        + r'\end{vmatrix}'
    )


def minor_step(minor, matrix, augmented=None):
    """The determinant that decides the rank of a matrix with letters, factored to show where it is 0."""
    name = r'\det A' if minor == matrix else r'\det A^*' if minor == augmented else None
    value = L(sp.factor(determinant(minor)))
    return step(
        'Determinante' if name else f'Un menor de orden {minor.rows}',
        equal(name, value) if name else rf'\begin{{aligned}}&{bars(minor)}\\[4pt] &= {value}\end{{aligned}}',
        f'Donde no es 0, el rango es {minor.rows}. Los valores que lo anulan se miran aparte.',
    )


def determinant_steps(matrix, value, way=''):
    """`way` is the one that the user has chosen: 'sarrus', or the line to expand by, as 'fila 2' or 'columna 1'."""
    n = matrix.rows
    if way == 'sarrus':
        if n != 3:
            raise UserError('La regla de Sarrus solo vale para matrices 3 × 3.')
        return _sarrus(matrix, value)
    if way and n > 1:
        kind, number = way.split()
        if number not in map(str, range(1, n + 1)):
            raise UserError(f'{kind.capitalize()} fuera de rango (1 a {n}).')
        line = matrix.row(int(number) - 1) if kind == 'fila' else matrix.col(int(number) - 1)
        return _expansion(matrix, value, kind, int(number) - 1, sum(entry == 0 for entry in line))
    if n == 1:
        return [step('Matriz de un número', equal(bars(matrix), L(value)))]
    if n == 2:
        return [
            step(
                'Diagonales',
                equal(bars(matrix), two_by_two(matrix), L(value)),
                'El producto de la diagonal menos el de la otra.',
            )
        ]
    if n > LARGEST_TOLD:
        return [
            step(
                'Eliminación de Gauss',
                rf'\det A = {L(value)}',
                'Se hacen ceros bajo la diagonal y se multiplican los números que quedan en ella.',
            )
        ]
    zeros = {('fila', i): sum(entry == 0 for entry in matrix.row(i)) for i in range(n)}
    zeros.update({('columna', j): sum(entry == 0 for entry in matrix.col(j)) for j in range(n)})
    (kind, place), most = max(zeros.items(), key=lambda item: (item[1], item[0][0] == 'fila', -item[0][1]))
    if n == 3 and most == 0:
        return _sarrus(matrix, value)
    if n > 3 and most < n - 1 and not matrix.free_symbols:
        return _by_triangle(matrix, value)
    return _expansion(matrix, value, kind, place, most)


def two_by_two(matrix):
    a, b, c, d = matrix
    return f'{_times(a, b=d)} - {_times(b, b=c, after=True)}'


def _times(a, b, after=False):
    first = factor_latex(a) if after or a.is_Add else L(a)
    return rf'{first} \cdot {factor_latex(b)}'


def _sarrus(matrix, value):
    def products(indexes):
        return [(matrix[0, j[0]], matrix[1, j[1]], matrix[2, j[2]]) for j in indexes]

    def written(triples):
        return ' + '.join(r' \cdot '.join(factor_latex(entry) for entry in triple) for triple in triples)

    def total(triples):
        return sp.expand(sum(a * b * c for a, b, c in triples))

    down, up = products([(0, 1, 2), (1, 2, 0), (2, 0, 1)]), products([(2, 1, 0), (0, 2, 1), (1, 0, 2)])
    return [
        step(
            'Diagonales que bajan',
            equal(written(down), L(total(down))),
            'Regla de Sarrus: estos tres productos llevan signo más.',
        ),
        step('Diagonales que suben', equal(written(up), L(total(up))), 'Estos tres llevan signo menos.'),
        step('Restar', equal(bars(matrix), f'{L(total(down))} - {factor_latex(total(up))}', L(value))),
    ]


def _expansion(matrix, value, kind, place, most):
    """Along the row or column with most zeros."""
    n, terms, minors = matrix.rows, [], []
    if most == n:
        return [
            step(
                f'La {kind} {place + 1} es de ceros',
                equal(bars(matrix), '0'),
                'Al desarrollar por ella, todos los sumandos son 0.',
            )
        ]
    for k in range(n):
        i, j = (place, k) if kind == 'fila' else (k, place)
        entry = matrix[i, j]
        if entry == 0:
            continue
        minor = matrix.minor_submatrix(i, j)
        signed = entry if (i + j) % 2 == 0 else -entry
        text = L(signed) if not signed.is_Add else factor_latex(signed)
        text = {'1': '', '-1': '-'}.get(text, text)
        terms.append((text if not terms or text.startswith('-') else f'+ {text}') + bars(minor))
        inner = determinant(minor)
        minors.append((signed, inner))
    count = {0: 'No tiene ceros, pero cualquiera sirve.', 1: 'Tiene un cero, que ahorra un menor.'}.get(
        most, f'Tiene {most} ceros, que ahorran {most} menores.'
    )
    worked = ''
    for signed, inner in minors:
        part = rf'{L(signed) if not signed.is_Add else factor_latex(signed)} \cdot {factor_latex(inner)}'
        worked += part if not worked else f' {part}' if part.startswith('-') else f' + {part}'
    why = (
        'Cada menor 2×2 es el producto de su diagonal menos el de la otra.'
        if n == 3
        else 'Cada menor se calcula de la misma manera.'
    )
    return [
        step(
            f'Desarrollar por la {kind} {place + 1}',
            f'{bars(matrix)} = {" ".join(terms)}',
            f'{count} Los signos alternan: {"−, +, −" if place % 2 else "+, −, +"}…',
        ),
        step('Calcular los menores', f'= {worked} = {L(value)}', why),
    ]


def _by_triangle(matrix, value):
    work = RowReduction(matrix).to_echelon(whole_numbers=False)
    if work.rank < matrix.rows:
        return [*work.steps, step('Fila de ceros', r'\det A = 0', 'Una fila es combinación de las demás.')]
    diagonal = r' \cdot '.join(factor_latex(work.rows[i][i]) for i in range(matrix.rows))
    sign = '-' if work.swaps % 2 else ''
    why = 'El determinante de una matriz triangular es el producto de su diagonal.' + (
        ' Cada intercambio de filas cambia su signo.' if work.swaps else ''
    )
    return [*work.steps, step('Multiplicar la diagonal', equal(r'\det A', sign + diagonal, L(value)), why)]
