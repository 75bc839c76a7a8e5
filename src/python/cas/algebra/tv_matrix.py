"""The operation `matrix`: determinants, inverses, reduction by rows, eigenvalues and the like, with their steps."""

import re

import sympy as sp
from sympy import Integer

from tv_board import equal
from tv_cases import cases_latex, cases_of, cases_text, unstudied_warnings
from tv_core import UserError, parse, result, split_top, step, sym, to_latex as L, to_text, typed_latex
from tv_determinants import LARGEST_TOLD, bars, determinant, determinant_steps, minor_step, over_fractions, two_by_two
from tv_discussion import MOST_CASES_TOLD, MOST_LETTERS, discussion
from tv_eigen import characteristic_polynomial, eigenvalues, eigenvectors
from tv_row_steps import RowReduction, reduced_with_minor
from tv_solve import op_solve

LARGEST = 30


def op_matrix(request):
    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Operación de matrices desconocida: {sub}')
    text = str(request.get('expr') or '')
    matrix = parse(text)
    if not getattr(matrix, 'is_Matrix', False):
        raise UserError('Escribe una matriz, como [[1, 2], [3, 4]].')
    matrix = sp.ImmutableMatrix(matrix)
    if max(matrix.shape) > LARGEST:
        raise UserError(f'La matriz es demasiado grande: el máximo es {LARGEST} × {LARGEST}.')
    work, square_only = SUBS[sub]
    if square_only and matrix.rows != matrix.cols:
        raise UserError(f'{square_only} solo existe para matrices cuadradas: esta es de {matrix.rows} × {matrix.cols}.')
    way = [str(request['way'])] if request.get('way') else []
    return work(matrix, typed_latex(text), *way)


def told_system(text, decimals=False):
    """The answer to a line that is only resolver(A, b), with its steps; None when there is more on the line.

    Without matrices it is an equation and its unknown: resolver(V^2 - 4, V).
    """
    inside = re.fullmatch(r'\s*resolver\s*\((.*)\)\s*', text, re.DOTALL)
    pieces = split_top(inside.group(1)) if inside else []
    if len(pieces) != 2 or any(piece.count('(') != piece.count(')') for piece in pieces):
        return None
    a, b = (parse(piece) for piece in pieces)
    if not getattr(a, 'is_Matrix', False) and not getattr(b, 'is_Matrix', False):
        return op_solve({'expr': pieces[0], 'var': pieces[1]})
    if not (getattr(a, 'is_Matrix', False) and getattr(b, 'is_Matrix', False)):
        raise UserError('«resolver(A, b)» necesita una matriz A y un vector b.')
    if b.rows == 1 and b.cols == a.rows != 1:
        b = b.T
    if b.rows != a.rows:
        raise UserError(f'A tiene {a.rows} filas y b tiene {b.rows}: deben coincidir.')
    typed = rf'A\,x = b:\quad {L(a)}\,x = {L(b)}'
    augmented = a.row_join(b)
    if augmented.free_symbols and b.cols == 1 and not _is_always_regular(a):
        return discussion(augmented, [sym(f'x_{i + 1}') for i in range(a.cols)], typed)
    work = RowReduction(augmented, a.cols).to_echelon()
    if any(any(entry != 0 for entry in row[a.cols :]) for row in work.rows[work.rank :]):
        raise UserError(
            'El sistema no tiene solución: una fila reducida dice 0 = '
            + to_text(next(entry for row in work.rows[work.rank :] for entry in row[a.cols :] if entry != 0))
            + '.'
        )
    work.to_reduced()
    warnings = _conditions(a)
    if work.rank < a.cols:
        if b.cols > 1:
            raise UserError('La matriz A no tiene inversa: el sistema no tiene una solución única.')
        letters = [sym(f'x_{i + 1}') for i in range(a.cols)]
        free = [i for i in range(a.cols) if i not in work.pivots]
        values = [letters[i] for i in range(a.cols)]
        for i, column in enumerate(work.pivots):
            values[column] = work.rows[i][-1] - sum(work.rows[i][j] * letters[j] for j in free)
        solution = sp.ImmutableMatrix(values)
        names = ' y '.join(f'x{str(i + 1).translate(_LOW)}' for i in free)
        warnings.append(f'Hay infinitas soluciones, una para cada valor de {names}.')
    else:
        solution = sp.ImmutableMatrix([row[a.cols :] for row in work.rows[: a.cols]])
    solution = solution.applyfunc(sp.factor)
    if decimals:
        solution = solution.applyfunc(lambda entry: entry.evalf(15))
    steps = (
        [
            step(
                'Matriz ampliada',
                RowReduction(augmented, a.cols).latex(),
                'Cada fila es una ecuación del sistema.',
            ),
            *work.steps,
        ]
        if a.cols <= LARGEST_TOLD
        else []
    )
    return result(
        solution, inputLatex=typed, warnings=warnings, steps=[*steps, step('Leer la solución', f'x = {L(solution)}')]
    )


_LOW = str.maketrans('0123456789', '₀₁₂₃₄₅₆₇₈₉')


def _is_always_regular(matrix):
    return matrix.is_square and determinant(matrix).is_nonzero


def _cases(matrix, study):
    return cases_of(matrix, study, deep=len(matrix.free_symbols) <= MOST_LETTERS)


def _rank_with_minor(matrix):
    work = RowReduction(matrix).to_echelon()
    return Integer(work.rank), work.minor


def _conditions(matrix):
    """For which values of its letters the reduction of a matrix is the general one."""
    general = _cases(matrix, reduced_with_minor)[0] if matrix.free_symbols else None
    return (
        [f'Vale si {general.spoken()}: con otros valores se anula un pivote.'] if general and general.excluded else []
    )


def _det(matrix, typed, way=''):
    value = determinant(matrix)
    return result(value, inputLatex=rf'\det {typed}', steps=determinant_steps(matrix, value, way))


def _inverse(matrix, typed):
    value = determinant(matrix)
    if value == 0:
        raise UserError('La matriz no tiene inversa: su determinante es 0.')
    n = matrix.rows
    if matrix.free_symbols or any(not entry.is_Rational for entry in matrix):
        inverse = sp.ImmutableMatrix(
            (matrix.adjugate() / value).applyfunc(
                lambda entry: sp.factor(sp.cancel(entry)) if entry.free_symbols else sp.radsimp(entry)
            )
        )
    else:
        inverse = sp.ImmutableMatrix(over_fractions(matrix).inv().to_Matrix())
    general = _cases(matrix, _rank_with_minor)[0] if matrix.free_symbols else None
    warnings = [f'Existe solo si {general.spoken()}.'] if general and general.excluded else []
    exists = (
        f'La inversa existe solo donde no es 0: si {general.spoken()}.' if warnings else 'No es 0: la inversa existe.'
    )
    factored = dict.fromkeys([L(value), *([L(sp.factor(value))] if warnings else [])])
    if n == 2:
        adjugate = matrix.adjugate()
        steps = [
            step('Determinante', equal(r'\det A', two_by_two(matrix), *factored), exists),
            step(
                'Adjunta',
                rf'\operatorname{{adj}}A = {L(adjugate)}',
                'En una matriz 2×2, los números de la diagonal se intercambian y los otros dos cambian de signo.',
            ),
        ]
        if value == 1:
            steps.append(step('Dividir entre el determinante', f'A^{{-1}} = {L(inverse)}'))
        else:
            steps.append(
                step(
                    'Dividir entre el determinante',
                    rf'\begin{{aligned}}A^{{-1}} &= {L(1 / value)}{L(adjugate)}\\[4pt] &= {L(inverse)}\end{{aligned}}',
                )
            )
    elif n <= 4 and not matrix.free_symbols:
        work = RowReduction(sp.Matrix.hstack(sp.Matrix(matrix), sp.eye(n)), n)
        steps = [
            step(
                'Escribir A junto a I',
                work.latex(),
                'Cuando la izquierda sea la identidad, a la derecha estará la inversa.',
            )
        ]
        steps += work.to_echelon().to_reduced().steps
        steps.append(step('Leer la inversa', f'A^{{-1}} = {L(inverse)}'))
    else:
        steps = [
            step('Determinante', equal(r'\det A', *factored), exists),
            step(
                'Adjunta entre determinante',
                f'A^{{-1}} = {L(inverse)}',
                'La adjunta es la traspuesta de la matriz de cofactores.',
            ),
        ]
    return result(inverse, inputLatex=f'{typed}^{{-1}}', steps=steps, warnings=warnings)


def _reduced(matrix, typed):
    work = RowReduction(matrix).to_echelon().to_reduced()
    reduced = work.matrix
    steps = (
        work.steps
        if len(work.steps) <= 9
        else [step('Reducir por filas', L(reduced), 'Ceros bajo los pivotes, pivotes iguales a 1 y ceros sobre ellos.')]
    )
    if not steps:
        steps = [step('Ya está reducida', L(reduced), 'Cada pivote es 1 y es el único número de su columna.')]
    return result(reduced, inputLatex=typed, steps=steps, warnings=_conditions(matrix))


def _rank(matrix, typed):
    if matrix.free_symbols:
        return _rank_by_cases(matrix, rf'\operatorname{{rango}}{typed}')
    work = RowReduction(matrix).to_echelon()
    left = matrix.rows - work.rank
    lost = {0: 'Ninguna fila se ha anulado.', 1: 'Una fila se ha anulado: era combinación de las demás.'}.get(
        left, f'{left} filas se han anulado: eran combinación de las demás.'
    )
    steps = [
        *(work.steps if len(work.steps) < 9 else []),
        step('Contar filas no nulas', rf'\operatorname{{rango}}A = {work.rank}', lost),
    ]
    return result(Integer(work.rank), inputLatex=rf'\operatorname{{rango}}{typed}', steps=steps)


def _rank_by_cases(matrix, typed):
    general, *special = cases = _cases(matrix, _rank_with_minor)
    steps = [minor_step(general.minor, matrix)] if general.outcome else []
    if general.is_unconditional:
        why = 'Con ningún valor de las letras se anulan todos los menores de ese orden.'
        steps.append(step('Conclusión', rf'\operatorname{{rango}}A = {general.outcome}', why))
        return result(general.outcome, inputLatex=typed, steps=steps)
    for case in special[:MOST_CASES_TOLD]:
        title = f'Caso {case.spoken()}'
        reduced = RowReduction(case.matrix).to_echelon().latex()
        why = f'Con {case.spoken()}, al escalonar el número de filas no nulas es {case.outcome}.'
        steps.append(step(title if len(title) <= 32 else 'Otro caso', rf'A \sim {reduced}', why))
    said = cases_latex(cases, lambda case: [rf'\text{{rango }}{case.outcome}'])
    return result(
        general.outcome,
        text=cases_text(cases, lambda case: case.outcome),
        latex=said,
        numeric=False,
        inputLatex=typed,
        steps=[*steps, step('Reunir los casos', said)],
        warnings=unstudied_warnings(cases),
    )


def _transpose(matrix, typed):
    return result(
        matrix.T,
        inputLatex=f'{typed}^{{T}}',
        steps=[
            step(
                'Cambiar filas por columnas', L(matrix.T), 'La primera fila pasa a ser la primera columna, y así todas.'
            )
        ],
    )


def _minor_matrix(matrix):
    n = matrix.rows
    if n == 1:
        return sp.ImmutableMatrix([[1]])
    if n > 8:
        raise UserError('Para una matriz tan grande son demasiados menores: el máximo es 8 × 8.')
    return sp.ImmutableMatrix(n, n, lambda i, j: determinant(matrix.minor_submatrix(i, j)))


def _signed(minors):
    return sp.ImmutableMatrix(minors.rows, minors.cols, lambda i, j: minors[i, j] * (-1) ** (i + j))


def _minors_step(matrix, minors):
    first = rf'M_{{11}} = {bars(matrix.minor_submatrix(0, 0))} = {L(minors[0, 0])}' if matrix.rows > 1 else 'M_{11} = 1'
    return step(
        'Primer menor', first, 'M₁₁ es el determinante que queda al quitar la fila 1 y la columna 1. Los demás, igual.'
    )


def _minors(matrix, typed):
    minors = _minor_matrix(matrix)
    return result(
        minors,
        inputLatex=rf'\text{{Menores de }}{typed}',
        steps=[_minors_step(matrix, minors), step('Matriz de menores', f'M = {L(minors)}')],
    )


def _cofactors(matrix, typed):
    minors = _minor_matrix(matrix)
    cofactors = _signed(minors)
    steps = [
        _minors_step(matrix, minors),
        step('Matriz de menores', f'M = {L(minors)}'),
        step('Poner los signos', f'C = {L(cofactors)}', 'Alternan como en un tablero de ajedrez, empezando por +.'),
    ]
    return result(cofactors, inputLatex=rf'\text{{Cofactores de }}{typed}', steps=steps)


def _adjugate(matrix, typed):
    cofactors = _signed(_minor_matrix(matrix))
    if matrix.rows == 2:
        steps = [
            step(
                'Adjunta',
                rf'\operatorname{{adj}}A = {L(cofactors.T)}',
                'En una matriz 2×2, los números de la diagonal se intercambian y los otros dos cambian de signo.',
            )
        ]
    else:
        steps = [
            step('Matriz de cofactores', f'C = {L(cofactors)}', 'Cada número es un menor, con los signos alternados.'),
            step(
                'Trasponer',
                rf'\operatorname{{adj}}A = C^{{T}} = {L(cofactors.T)}',
                'Así A·adj A es el determinante por la identidad.',
            ),
        ]
    return result(cofactors.T, inputLatex=rf'\operatorname{{adj}}{typed}', steps=steps)


# sub → what it does, and how it is called when it needs a square matrix
SUBS = {
    'det': (_det, 'El determinante'),
    'inv': (_inverse, 'La inversa'),
    'rref': (_reduced, ''),
    'rank': (_rank, ''),
    'transpose': (_transpose, ''),
    'adj': (_adjugate, 'La adjunta'),
    'cofactors': (_cofactors, 'La matriz de cofactores'),
    'minors': (_minors, 'La matriz de menores'),
    'charpoly': (characteristic_polynomial, 'El polinomio característico'),
    'eigenvals': (eigenvalues, 'El espectro'),
    'eigenvects': (eigenvectors, 'El espectro'),
}
