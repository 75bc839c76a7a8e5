"""The operation `matrix`: determinants, inverses, reduction by rows, eigenvalues and the like, with their steps."""

import re

import sympy as sp
from sympy import Integer, S
from sympy.polys.matrices import DomainMatrix

from tv_board import equal, rows
from tv_core import UserError, decimal, parse, result, split_top, spoken, step, sym, to_latex as L, to_text, typed_latex
from tv_polynomials import polynomial_way
from tv_row_steps import RowReduction
from tv_solutions import Unknown, bracketed, equation
from tv_solve import op_solve

LAMBDA = 'lamda'
# Larger matrices are still computed, but nobody reads their steps.
LARGEST_TOLD = 5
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
    return work(matrix, typed_latex(text))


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
    work = RowReduction(sp.Matrix.hstack(sp.Matrix(a), sp.Matrix(b)), a.cols).to_echelon()
    if any(any(entry != 0 for entry in row[a.cols :]) for row in work.rows[work.rank :]):
        raise UserError(
            'El sistema no tiene solución: una fila reducida dice 0 = '
            + to_text(next(entry for row in work.rows[work.rank :] for entry in row[a.cols :] if entry != 0))
            + '.'
        )
    work.to_reduced()
    warnings = []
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
                RowReduction(sp.Matrix.hstack(sp.Matrix(a), sp.Matrix(b)), a.cols).latex(),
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


def _fast(matrix):
    return DomainMatrix.from_Matrix(matrix).to_field()


def _determinant(matrix):
    if matrix.free_symbols or any(not entry.is_Rational for entry in matrix):
        found = matrix.det(method='berkowitz')
        return (
            sp.factor(found)
            if found.free_symbols and len(matrix.free_symbols) > 1
            else sp.expand(found)
            if found.free_symbols
            else sp.radsimp(sp.expand(found))
        )
    domain = _fast(matrix)
    return domain.domain.to_sympy(domain.det())


def _bars(matrix):
    return (
        r'\begin{vmatrix}'
        + r' \\ '.join(' & '.join(L(entry) for entry in matrix.row(i)) for i in range(matrix.rows))
        + r'\end{vmatrix}'
    )


# --- determinant ---------------------------------------------------------------------------------------------------


def _det(matrix, typed):
    value = _determinant(matrix)
    return result(value, inputLatex=rf'\det {typed}', steps=_det_steps(matrix, value))


def _det_steps(matrix, value):
    n = matrix.rows
    if n == 1:
        return [step('Matriz de un número', equal(_bars(matrix), L(value)))]
    if n == 2:
        return [
            step(
                'Diagonales',
                equal(_bars(matrix), _two_by_two(matrix), L(value)),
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
    if most == n:
        return [
            step(
                f'La {kind} {place + 1} es de ceros',
                equal(_bars(matrix), '0'),
                'Al desarrollar por ella, todos los sumandos son 0.',
            )
        ]
    if n == 3 and most == 0:
        return _sarrus(matrix, value)
    if n > 3 and most < n - 1 and not matrix.free_symbols:
        return _by_triangle(matrix, value)
    return _expansion(matrix, value, kind, place, most)


def _two_by_two(matrix):
    a, b, c, d = matrix
    return f'{_times(a, b=d)} - {_times(b, b=c, after=True)}'


def _times(a, b, after=False):
    first = bracketed(a) if after or a.is_Add else L(a)
    return rf'{first} \cdot {bracketed(b)}'


def _sarrus(matrix, value):
    def products(indexes):
        return [(matrix[0, j[0]], matrix[1, j[1]], matrix[2, j[2]]) for j in indexes]

    def written(triples):
        return ' + '.join(r' \cdot '.join(bracketed(entry) for entry in triple) for triple in triples)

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
        step('Restar', equal(_bars(matrix), f'{L(total(down))} - {bracketed(total(up))}', L(value))),
    ]


def _expansion(matrix, value, kind, place, most):
    """Along the row or column with most zeros."""
    n, terms, minors = matrix.rows, [], []
    for k in range(n):
        i, j = (place, k) if kind == 'fila' else (k, place)
        entry = matrix[i, j]
        if entry == 0:
            continue
        minor = matrix.minor_submatrix(i, j)
        signed = entry if (i + j) % 2 == 0 else -entry
        text = L(signed) if not signed.is_Add else bracketed(signed)
        text = {'1': '', '-1': '-'}.get(text, text)
        terms.append((text if not terms or text.startswith('-') else f'+ {text}') + _bars(minor))
        inner = _determinant(minor)
        minors.append((signed, inner))
    count = {0: 'No tiene ceros, pero cualquiera sirve.', 1: 'Tiene un cero, que ahorra un menor.'}.get(
        most, f'Tiene {most} ceros, que ahorran {most} menores.'
    )
    worked = ''
    for signed, inner in minors:
        part = rf'{L(signed) if not signed.is_Add else bracketed(signed)} \cdot {bracketed(inner)}'
        worked += part if not worked else f' {part}' if part.startswith('-') else f' + {part}'
    why = (
        'Cada menor 2×2 es el producto de su diagonal menos el de la otra.'
        if n == 3
        else 'Cada menor se calcula de la misma manera.'
    )
    return [
        step(
            f'Desarrollar por la {kind} {place + 1}',
            f'{_bars(matrix)} = {" ".join(terms)}',
            f'{count} Los signos alternan: +, −, +…',
        ),
        step('Calcular los menores', f'= {worked} = {L(value)}', why),
    ]


def _by_triangle(matrix, value):
    work = RowReduction(matrix).to_echelon(whole_numbers=False)
    if work.rank < matrix.rows:
        return [*work.steps, step('Fila de ceros', r'\det A = 0', 'Una fila es combinación de las demás.')]
    diagonal = r' \cdot '.join(bracketed(work.rows[i][i]) for i in range(matrix.rows))
    sign = '-' if work.swaps % 2 else ''
    why = 'El determinante de una matriz triangular es el producto de su diagonal.' + (
        ' Cada intercambio de filas cambia su signo.' if work.swaps else ''
    )
    return [*work.steps, step('Multiplicar la diagonal', equal(r'\det A', sign + diagonal, L(value)), why)]


# --- inverse, rows, rank -------------------------------------------------------------------------------------------


def _inverse(matrix, typed):
    value = _determinant(matrix)
    if value == 0 or (value.has(sp.Function) and sp.simplify(value) == 0):
        raise UserError('La matriz no tiene inversa: su determinante es 0.')
    n = matrix.rows
    if matrix.free_symbols or any(not entry.is_Rational for entry in matrix):
        inverse = sp.ImmutableMatrix(
            (matrix.adjugate() / value).applyfunc(
                lambda entry: sp.factor(sp.cancel(entry)) if entry.free_symbols else sp.radsimp(entry)
            )
        )
    else:
        inverse = sp.ImmutableMatrix(_fast(matrix).inv().to_Matrix())
    warnings = [f'Existe solo si {spoken(value)} ≠ 0.'] if value.free_symbols else []
    if n == 2:
        adjugate = matrix.adjugate()
        steps = [
            step('Determinante', equal(r'\det A', _two_by_two(matrix), L(value)), 'No es 0: la inversa existe.'),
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
            step('Determinante', rf'\det A = {L(value)}', 'No es 0: la inversa existe.'),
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
    warnings = ['Con letras, los pivotes se suponen distintos de 0.'] if matrix.free_symbols else []
    return result(reduced, inputLatex=typed, steps=steps, warnings=warnings)


def _rank(matrix, typed):
    work = RowReduction(matrix).to_echelon()
    left = matrix.rows - work.rank
    lost = {0: 'Ninguna fila se ha anulado.', 1: 'Una fila se ha anulado: era combinación de las demás.'}.get(
        left, f'{left} filas se han anulado: eran combinación de las demás.'
    )
    steps = [
        *(work.steps if len(work.steps) < 9 else []),
        step('Contar filas no nulas', rf'\operatorname{{rango}}A = {work.rank}', lost),
    ]
    warnings = ['Con letras, los pivotes se suponen distintos de 0.'] if matrix.free_symbols else []
    return result(Integer(work.rank), inputLatex=rf'\operatorname{{rango}}{typed}', steps=steps, warnings=warnings)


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


# --- minors and cofactors ------------------------------------------------------------------------------------------


def _minor_matrix(matrix):
    n = matrix.rows
    if n == 1:
        return sp.ImmutableMatrix([[1]])
    if n > 8:
        raise UserError('Para una matriz tan grande son demasiados menores: el máximo es 8 × 8.')
    return sp.ImmutableMatrix(n, n, lambda i, j: _determinant(matrix.minor_submatrix(i, j)))


def _signed(minors):
    return sp.ImmutableMatrix(minors.rows, minors.cols, lambda i, j: minors[i, j] * (-1) ** (i + j))


def _minors_step(matrix, minors):
    first = (
        rf'M_{{11}} = {_bars(matrix.minor_submatrix(0, 0))} = {L(minors[0, 0])}' if matrix.rows > 1 else 'M_{11} = 1'
    )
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


# --- eigenvalues ---------------------------------------------------------------------------------------------------


def _characteristic(matrix, letter):
    """det(A − λI) as a polynomial."""
    if matrix.free_symbols or any(not entry.is_Rational for entry in matrix):
        found = sp.Poly(matrix.charpoly().all_coeffs(), letter).as_expr()  # `charpoly` makes a λ of its own
    else:
        domain = _fast(matrix)
        found = sp.Poly([domain.domain.to_sympy(value) for value in domain.charpoly()], letter).as_expr()
    return sp.expand(found * (-1) ** matrix.rows)


def _characteristic_steps(matrix, letter, polynomial):
    shifted = matrix - letter * sp.eye(matrix.rows)
    steps = [
        step(
            'Definición',
            rf'\begin{{aligned}}p(\lambda) &= \det(A-\lambda I)\\ &= {_bars(shifted)}\end{{aligned}}'
            if matrix.rows <= LARGEST_TOLD
            else r'p(\lambda) = \det(A-\lambda I)',
            'Las raíces de p(λ) son los valores propios de A.',
        )
    ]
    middle = [_two_by_two(shifted)] if matrix.rows == 2 else []
    return [*steps, step('Desarrollo del determinante', equal(r'p(\lambda)', *middle, L(polynomial)))]


def _charpoly(matrix, typed):
    letter = sym(LAMBDA)
    polynomial = _characteristic(matrix, letter)
    return result(
        polynomial,
        inputLatex=rf'\det\left({typed}-\lambda I\right)',
        steps=_characteristic_steps(matrix, letter, polynomial),
    )


def _spectrum(matrix):
    """The eigenvalues with how often each counts, and the steps to them."""
    letter = sym(LAMBDA, True)
    polynomial = _characteristic(matrix, letter)
    steps = _characteristic_steps(matrix, letter, polynomial)
    triangular = matrix.is_upper or matrix.is_lower
    if triangular:
        diagonal = list(matrix.diagonal())
        counts = {value: diagonal.count(value) for value in dict.fromkeys(diagonal)}
        return counts, [
            step(
                'Matriz triangular',
                r',\quad '.join(f'a_{{{i + 1}{i + 1}}} = {L(value)}' for i, value in enumerate(diagonal)),
                'El determinante de A − λI es el producto de su diagonal: los valores propios están a la vista.',
            )
        ]
    factors = sp.factor_list(polynomial, letter)[1]
    counts = {}
    for factor, times in factors:
        if not factor.has(letter):
            continue
        way = polynomial_way(factor, S.Zero, Unknown(letter, True), brief=True)
        if way is None or not way.roots:
            raise UserError('No encontré una forma exacta para los valores propios.')
        for root in way.roots:
            counts[root] = counts.get(root, 0) + times
    if sum(counts.values()) != matrix.rows:
        raise UserError('No encontré todos los valores propios.')
    monic = polynomial * (-1) ** matrix.rows
    factored = sp.factor(monic)
    if factored.is_Mul or factored.is_Pow:
        steps.append(step('Factorizar', equation(factored)))
    else:
        steps += polynomial_way(monic, S.Zero, Unknown(letter, True), brief=True).steps[:-1]
    return counts, steps


def _ordered(counts):
    def place(value):
        number = complex(value.evalf(15)) if value.is_number else 0
        return (round(number.real, 12), round(number.imag, 12))

    numbers = all(value.is_number for value in counts)
    return sorted(counts, key=place if numbers else sp.default_sort_key)


def _eigenvalues(matrix, typed):
    counts, steps = _spectrum(matrix)
    values = [value for value in _ordered(counts) for _ in range(counts[value])]
    said = _named(values)
    shown = rows(*said) if len(r',\quad '.join(said)) > 90 else r',\quad '.join(said)
    trace, product = sp.expand(sum(matrix.diagonal())), None
    why = None
    if all(value.is_number and not value.has(sp.Float) for value in values) and trace.is_number:
        product = _determinant(matrix)
        why = f'Suman {spoken(trace)}, igual que la diagonal de A, y su producto es {spoken(product)}, el determinante.'
    steps.append(step('Valores propios', shown, why if why and len(why) <= 140 else None))
    warnings = []
    if trace.is_number and all(value.is_number for value in values):
        total = sum(complex(value.evalf(20)) for value in values)
        if abs(total - complex(trace.evalf(20))) > 1e-6 * max(1, abs(total)):
            warnings.append('Al comprobar, los valores propios no suman la traza de A. Revísalo.')
    text = '{' + ', '.join(to_text(value) for value in values) + '}'
    irrational = all(value.is_number for value in values) and not all(
        value.is_Integer or value.has(sp.Float) for value in values
    )
    return result(
        sp.Tuple(*values),
        text=text,
        latex=shown,
        inputLatex=rf'\text{{Valores propios de }}{typed}',
        steps=steps,
        warnings=warnings,
        numeric=', '.join(decimal(value.evalf(15)) for value in values) if irrational else False,
    )


def _named(values):
    return [
        rf'\lambda_{{{i + 1}}} {chr(92) + "approx" if value.has(sp.Float) else "="} {L(value)}'
        for i, value in enumerate(values)
    ]


def _eigenvectors(matrix, typed):
    counts, steps = _spectrum(matrix)
    lines, texts, missing, warnings = [], [], 0, []
    steps.append(step('Valores propios', r',\quad '.join(_named(_ordered(counts)))))
    for at, value in enumerate(_ordered(counts)):
        vectors = _directions(matrix, value)
        missing += counts[value] - len(vectors)
        shifted = (matrix - value * sp.eye(matrix.rows)).applyfunc(sp.expand)
        found = r',\ '.join(L(vector) for vector in vectors)
        name = rf'\lambda_{{{at + 1}}} = {L(value)}'
        approximate = value.has(sp.Float)
        if matrix.rows <= LARGEST_TOLD and not approximate:
            steps.append(
                step(
                    f'Vectores de λ = {spoken(value)}'[:32],
                    rf'{L(shifted)}\vec v = 0 \;\Rightarrow\; \vec v = {found}',
                    'Se resuelve (A − λI)·v = 0. Vale cualquier múltiplo que no sea 0.' if at == 0 else None,
                )
            )
        lines.append((name.replace('=', r'\approx') if approximate else name) + rf':\quad {found}')
        texts.append(
            f'{to_text(value)}: '
            + ', '.join('(' + ', '.join(to_text(entry) for entry in vector) + ')' for vector in vectors)
        )
    if missing:
        warnings.append('A no es diagonalizable: le faltan vectores propios independientes.')
    said = rows(*lines)
    if any(value.has(sp.Float) for value in counts):
        steps.append(
            step(
                'Vectores aproximados', said, 'Sin una forma exacta de los valores propios, se calculan con decimales.'
            )
        )
    else:
        steps.append(step('Valores y vectores', said))
    return result(
        sp.Tuple(),
        text='{' + '; '.join(texts) + '}',
        latex=said,
        numeric=False,
        steps=steps,
        warnings=warnings,
        inputLatex=rf'\text{{Vectores propios de }}{typed}',
    )


def _directions(matrix, value):
    """A basis of the vectors that A only stretches by `value`, in whole numbers where that is possible."""
    if value.has(sp.Float):
        import mpmath

        values, vectors = mpmath.eig(
            mpmath.matrix([[mpmath.mpmathify(entry.evalf(20)) for entry in matrix.row(i)] for i in range(matrix.rows)])
        )
        at = min(range(len(values)), key=lambda i: abs(values[i] - mpmath.mpmathify(value)))
        column = [vectors[i, at] for i in range(matrix.rows)]
        largest = max(column, key=abs)
        scaled = [mpmath.mpc(entry / largest) for entry in column]
        return [
            sp.ImmutableMatrix(
                [
                    sp.Float(entry.real, 12) + (sp.I * sp.Float(entry.imag, 12) if abs(entry.imag) > 1e-12 else 0)
                    for entry in scaled
                ]
            )
        ]
    shifted = (matrix - value * sp.eye(matrix.rows)).applyfunc(lambda entry: sp.radsimp(sp.expand(entry)))
    basis = []
    for vector in shifted.nullspace(
        simplify=True, iszerofunc=lambda entry: sp.simplify(entry) == 0 if entry.args else entry == 0
    ):
        vector = vector.applyfunc(lambda entry: sp.radsimp(sp.expand(entry)) if entry.is_number else sp.factor(entry))
        scale = sp.ilcm(
            1,
            *(
                part.as_coeff_Mul()[0].q
                for entry in vector
                for part in sp.Add.make_args(entry)
                if part.as_coeff_Mul()[0].is_Rational
            ),
        )
        vector = (vector * scale).applyfunc(sp.expand)
        if next(entry for entry in vector if entry != 0).could_extract_minus_sign() and all(
            entry.could_extract_minus_sign() or entry == 0 for entry in vector
        ):
            vector = -vector
        basis.append(sp.ImmutableMatrix(vector))
    return basis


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
    'charpoly': (_charpoly, 'El polinomio característico'),
    'eigenvals': (_eigenvalues, 'El espectro'),
    'eigenvects': (_eigenvectors, 'El espectro'),
}
