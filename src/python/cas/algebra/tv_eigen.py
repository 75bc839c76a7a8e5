"""The characteristic polynomial of a matrix, its eigenvalues and its eigenvectors."""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_cases import factors_of, place_of, zeros_of
from tv_core import UserError, decimal, result, spoken, step, sym, to_latex as L, to_text
from tv_determinants import LARGEST_TOLD, bars, determinant, over_fractions, two_by_two
from tv_foreign_text import UNFIT
from tv_measure import vanishes
from tv_patience import within
from tv_polynomials import polynomial_way
from tv_row_steps import reduced_with_minor
from tv_solutions import Unknown, equation, listed
from tv_values import exact_at

LAMBDA = 'lamda'
PATIENCE = 4  # seconds for the vectors of one eigenvalue, and for their conditions


def _characteristic(matrix, letter):
    """det(A − λI) as a polynomial."""
    if matrix.free_symbols or any(not entry.is_Rational for entry in matrix):
        found = sp.Poly(matrix.charpoly().all_coeffs(), letter).as_expr()  # `charpoly` makes a λ of its own
    else:
        domain = over_fractions(matrix)
        found = sp.Poly([domain.domain.to_sympy(value) for value in domain.charpoly()], letter).as_expr()
    return sp.expand(found * (-1) ** matrix.rows)


def _characteristic_steps(matrix, letter, polynomial):
    shifted = matrix - letter * sp.eye(matrix.rows)
    steps = [
        step(
            'Definición',
            (
                rf'\begin{{aligned}}p(\lambda) &= \det(A-\lambda I)\\ &= {bars(shifted)}\end{{aligned}}'
                if matrix.rows <= LARGEST_TOLD
                else r'p(\lambda) = \det(A-\lambda I)'
            ),
            'Las raíces de p(λ) son los valores propios de A.',
        )
    ]
    middle = [two_by_two(shifted)] if matrix.rows == 2 else []
    return [*steps, step('Desarrollo del determinante', equal(r'p(\lambda)', *middle, L(polynomial)))]


def characteristic_polynomial(matrix, typed):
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
    factors = sp.factor_list(polynomial, letter, **({'extension': True} if _has_few_roots(matrix) else {}))[1]
    counts = {}
    for factor, times in factors:
        if not factor.has(letter):
            continue
        way = polynomial_way(factor, S.Zero, Unknown(letter, True), brief=True)
        if way is None or not way.roots or any(root.has(sp.Piecewise) for root in way.roots):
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


def _has_few_roots(matrix):
    """Whether factoring with its square roots and i is quick."""
    parts = {part for entry in matrix for term in sp.Add.make_args(entry) for part in sp.Mul.make_args(term)}
    roots = [part for part in parts if not part.is_Rational]
    return 0 < len(roots) <= 2 and all((root**2).is_Rational for root in roots)


def _ordered(counts):
    def place(value):
        number = complex(value.evalf(15)) if value.is_number else 0
        return (round(number.real, 12), round(number.imag, 12))

    numbers = all(value.is_number for value in counts)
    return sorted(counts, key=place if numbers else sp.default_sort_key)


def eigenvalues(matrix, typed):
    counts, steps = _spectrum(matrix)
    values = [value for value in _ordered(counts) for _ in range(counts[value])]
    said = _named(values)
    shown = rows(*said) if len(r',\quad '.join(said)) > 90 else r',\quad '.join(said)
    trace, product = sp.expand(sum(matrix.diagonal())), None
    why = None
    if all(value.is_number and not value.has(sp.Float) for value in values) and trace.is_number:
        product = determinant(matrix)
        why = f'Suman {spoken(trace)}, igual que la diagonal de A, y su producto es {spoken(product)}, el determinante.'
    steps.append(step('Valores propios', shown, why if why and len(why) <= 140 else None))
    if trace.is_number and all(value.is_number for value in values):
        total = sum(complex(value.evalf(20)) for value in values)
        if abs(total - complex(trace.evalf(20))) > 1e-6 * max(1, *(abs(complex(value.evalf())) for value in values)):
            raise UserError(UNFIT)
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
        numeric=', '.join(decimal(value.evalf(15)) for value in values) if irrational else False,
    )


def _named(values):
    return [
        rf'\lambda_{{{i + 1}}} {chr(92) + "approx" if value.has(sp.Float) else "="} {L(value)}'
        for i, value in enumerate(values)
    ]


def eigenvectors(matrix, typed):
    counts, steps = _spectrum(matrix)
    lines, texts, spaces, warnings = [], [], {}, []
    steps.append(step('Valores propios', r',\quad '.join(_named(_ordered(counts)))))
    for at, value in enumerate(_ordered(counts)):
        vectors = spaces[value] = _directions(matrix, value, counts[value])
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
    if sum(map(len, spaces.values())) < matrix.rows:
        warnings.append('A no es diagonalizable: le faltan vectores propios independientes.')
    warnings += _conditions(matrix, spaces)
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


def _conditions(matrix, spaces):
    """With letters: for which of their values the vectors found are a basis of each space. `spaces` has those of each eigenvalue."""
    if not matrix.free_symbols:
        return []
    excluded = within(PATIENCE, lambda: _exceptions(matrix, spaces))
    if excluded is None:
        return ['Es el caso general: vale mientras los valores propios sean distintos y no se divida entre 0.']
    said = [f'{spoken(left)} ≠ {spoken(right)}' for left, right in sorted(excluded, key=lambda pair: place_of(*pair))]
    return [f'Vale si {listed(said)}.'] if said else []


def _exceptions(matrix, spaces):
    """The pairs (letter, value) at which they are none; None when these cannot be listed."""
    letter = sym(LAMBDA, True)
    # It can only happen where one of these expressions is 0.
    suspects = [sp.discriminant(sp.sqf_part(_characteristic(matrix, letter), letter), letter)]  # two values meet
    suspects += [sp.denom(sp.together(entry)) for vectors in spaces.values() for vector in vectors for entry in vector]
    if sum(map(len, spaces.values())) < matrix.rows:
        suspects += [reduced_with_minor(matrix - value * sp.eye(matrix.rows))[1].det() for value in spaces]
    excluded = set()
    for factor in dict.fromkeys(factor for suspect in suspects for factor in factors_of(suspect)):
        zeros = zeros_of(factor)
        if zeros is None:
            return None
        excluded.update(pair for pair in zeros if not _are_bases(matrix, spaces, dict([pair])))
    return excluded


def _are_bases(matrix, spaces, place):
    """Whether the vectors are a basis of each space there too, where some of the eigenvalues may be one. So is nothing at all."""
    there = matrix.subs(place)
    if there.has(S.NaN, S.ComplexInfinity):
        return True
    merged = {}
    for value, vectors in spaces.items():
        value = exact_at(value, place)
        vectors = [vector.applyfunc(lambda entry: exact_at(entry, place)) for vector in vectors]
        if sp.Tuple(value, *vectors).has(S.NaN, S.ComplexInfinity):
            return False
        same = next((other for other in merged if vanishes(value - other)), value)
        merged.setdefault(same, []).extend(vectors)
    return all(
        len(vectors)
        == sp.Matrix.hstack(*vectors).rank(iszerofunc=vanishes)
        == matrix.rows - (there - value * sp.eye(matrix.rows)).rank(iszerofunc=vanishes)
        for value, vectors in merged.items()
    )


def _directions(matrix, value, times):
    """A basis of the vectors that A only stretches by `value`, in whole numbers where that is possible."""
    if value.has(sp.Float):
        import mpmath

        values, vectors = mpmath.eig(
            mpmath.matrix([[mpmath.mpmathify(entry.evalf(20)) for entry in matrix.row(i)] for i in range(matrix.rows)])
        )
        nearest = sorted(range(len(values)), key=lambda i: abs(values[i] - mpmath.mpmathify(value)))
        if times > 1 and not _is_diagonalizable(matrix):
            times = 1
        return [_scaled([vectors[i, at] for i in range(matrix.rows)]) for at in nearest[:times]]
    shifted = (matrix - value * sp.eye(matrix.rows)).applyfunc(lambda entry: sp.radsimp(sp.expand(entry)))
    basis = []

    def found():
        return shifted.nullspace(simplify=True, iszerofunc=vanishes)

    vectors = within(PATIENCE, found) if matrix.free_symbols else found()
    if vectors is None:
        raise UserError('Los vectores propios son demasiado complicados: da valores a las letras.')
    for vector in vectors:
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


def _scaled(column):
    """A computed vector with its largest entry 1."""
    largest = max(column, key=abs)
    parts = [((entry / largest).real, (entry / largest).imag) for entry in column]
    return sp.ImmutableMatrix([sp.Float(a, 12) + (sp.I * sp.Float(b, 12) if abs(b) > 1e-12 else 0) for a, b in parts])


def _is_diagonalizable(matrix):
    """Whether the different factors of p(λ), each taken once, already give 0 when A is put into them."""
    letter = sp.Dummy()
    once = sp.Poly(sp.sqf_part(_characteristic(matrix, letter)), letter)
    value = sp.zeros(matrix.rows)
    for coefficient in once.all_coeffs():
        value = value * matrix + coefficient * sp.eye(matrix.rows)
    return value.is_zero_matrix
