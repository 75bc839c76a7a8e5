"""Linear systems with numbers as coefficients: substitution or reduction for two unknowns, Gauss for more."""

import sympy as sp
from sympy import Poly

from tv_board import rows
from tv_core import simplest, spoken, to_latex as L
from tv_measure import vanishes
from tv_solutions import equation
from tv_system_answers import Answers, ordered_system, system_latex


def is_linear(side, unknowns):
    return side.is_polynomial(*unknowns) and Poly(side, *unknowns).total_degree() <= 1


def augmented_matrix(sides, unknowns):
    """(A | b) of the equations side = 0, multiplied out."""
    at_zero = dict.fromkeys(unknowns, 0)
    return sp.ImmutableMatrix(
        [[*(side.coeff(unknown, 1) for unknown in unknowns), -side.subs(at_zero)] for side in sides]
    )


def linear_answers(equations, sides, unknowns):
    sides = [_cleaned(side, unknowns) for side in sides]
    if len(equations) == len(unknowns) == 2:
        return _by_substitution(equations, sides, unknowns)
    return _by_elimination(sides, unknowns)


def _cleaned(side, unknowns):
    """Without the coefficients that are 0 in disguise: no pivot may be one of those."""
    *coefficients, constant = augmented_matrix([side], unknowns)
    terms = zip((*coefficients, -constant), (*unknowns, 1))
    return sp.expand(sum((number * unknown for number, unknown in terms if not vanishes(number)), sp.S.Zero))


def _by_substitution(equations, sides, unknowns):
    matrix = sp.Matrix([[side.coeff(unknown, 1) for unknown in unknowns] for side in sides])
    if any(matrix.row(i).is_zero_matrix or matrix.col(i).is_zero_matrix for i in (0, 1)) or not all(
        entry.is_Rational for entry in matrix
    ):
        return _by_elimination(sides, unknowns)
    choice = next(((i, j) for wanted in (1, -1) for i in (1, 0) for j in (0, 1) if matrix[i, j] == wanted), None)
    if choice is None:
        zero = next(((i, j) for i in (0, 1) for j in (0, 1) if matrix[i, j] != 0 and matrix[i, 1 - j] == 0), None)
        if zero is None:
            return _by_reduction(sides, matrix, unknowns)
        choice = zero
    i, j = choice
    answers = Answers()
    here, there = unknowns[j], unknowns[1 - j]
    isolated = sp.expand(here - sides[i] / matrix[i, j])
    why = (
        f'En la {"segunda" if i else "primera"} ecuación {here} está sola, y no salen fracciones.'
        if matrix[i, 1 - j] != 0
        else f'La {"segunda" if i else "primera"} ecuación solo tiene {here}.'
    )
    answers.add(f'Despejar {here}', equation(here, isolated), why)
    left, right = equations[1 - i]
    written = tuple(_put_in(side, here, isolated) for side in (left, right))
    answers.add(
        f'Sustituir en la {"primera" if i else "segunda"}',
        f'{written[0]} = {written[1]}',
        'Queda una ecuación con una sola incógnita.',
    )
    rest = sp.expand(sides[1 - i].subs(here, isolated))
    factor, constant = rest.coeff(there, 1), -rest.coeff(there, 0)
    if factor == 0:
        return _degenerate(answers, constant, here, isolated, there)
    value = constant / factor
    answers.add(
        f'Resolver en {there}',
        (
            rf'{equation(factor * there, constant)} \;\Rightarrow\; {equation(there, value)}'
            if factor != 1
            else equation(there, value)
        ),
    )
    other = isolated.subs(there, value)
    answers.found = [{here: other, there: value}]
    answers.add(
        f'Hallar {here}',
        system_latex(answers, unknowns),
        f'Se lleva {there} = {spoken(value)} a {here} = {spoken(isolated)}.',
    )
    return answers


def _put_in(side, symbol, value):
    """LaTeX of a linear side with a sum in place of an unknown, before it is worked out: 2 (y + 1) + 3y."""
    coefficient = side.coeff(symbol, 1)
    if coefficient == 0 or not value.is_Add:
        return (
            L(sp.expand(side.subs(symbol, value)))
            if coefficient == 0 or value.is_Symbol
            else _joined(coefficient, value, side - coefficient * symbol)
        )
    return _joined(coefficient, value, sp.expand(side - coefficient * symbol))


def _joined(coefficient, value, rest):
    group = (
        rf'\left({L(value)}\right)'
        if value.is_Add or L(value).startswith('-') or (value.is_number and abs(coefficient) != 1)
        else L(value)
    )
    first = {1: group if coefficient != 1 or value.is_number else L(value), -1: f'- {group}'}.get(
        coefficient, f'{L(coefficient)} {group}'
    )
    if rest == 0:
        return first
    following = L(rest)
    return f'{first} {following}' if following.startswith('-') else f'{first} + {following}'


def _degenerate(answers, constant, here, isolated, free):
    if not vanishes(constant):
        answers.add(
            'Contradicción',
            rf'0 \ne {L(constant)}',
            f'{free} desaparece y queda una igualdad falsa: el sistema es incompatible.',
        )
        return answers
    answers.add(
        'Igualdad siempre cierta', '0 = 0', f'Las dos ecuaciones dicen lo mismo: {free} puede valer cualquier número.'
    )
    answers.found = [{here: isolated}]
    return answers


def _by_reduction(sides, matrix, unknowns):
    """Multiplies so that one unknown has opposite coefficients, and adds."""
    x, y = unknowns
    costs = []
    for j in (0, 1):
        shared = (
            sp.ilcm(matrix[0, j], matrix[1, j])
            if all(entry.is_Integer for entry in matrix.col(j))
            else matrix[0, j] * matrix[1, j]
        )
        costs.append((abs(shared), j, shared))
    _, j, shared = min(costs, key=lambda cost: (cost[0], -cost[1]))
    gone, kept = unknowns[j], unknowns[1 - j]
    times = [shared / matrix[0, j], -shared / matrix[1, j]]
    scaled = [sp.expand(side * factor) for side, factor in zip(sides, times)]
    answers = Answers()
    answers.add(
        f'Igualar los coeficientes de {gone}',
        ordered_system(scaled, unknowns),
        f'La primera se multiplica por {spoken(times[0])} y la segunda por {spoken(times[1])}: {gone} queda '
        'con signos contrarios.',
    )
    total = sp.expand(scaled[0] + scaled[1])
    factor, constant = total.coeff(kept, 1), -total.coeff(kept, 0)
    if factor == 0:
        isolated = sp.expand(gone - sides[0] / matrix[0, j])
        return _degenerate(answers, constant, gone, isolated, kept)
    value = constant / factor
    answers.add(
        'Sumar las ecuaciones',
        rf'{equation(factor * kept, constant)} \;\Rightarrow\; {equation(kept, value)}',
        f'Al sumar desaparece {gone}.',
    )
    rest = sides[0].subs(kept, value)
    other = -rest.coeff(gone, 0) / rest.coeff(gone, 1)
    answers.found = [{kept: value, gone: other}]
    answers.add(
        f'Hallar {gone}',
        system_latex(answers, unknowns),
        f'Se sustituye {kept} = {spoken(value)} en la primera ecuación.',
    )
    return answers


def _by_elimination(sides, unknowns):
    answers = Answers()
    rest = [side for side in sides if side != 0]
    done, pivots = [], []
    for unknown in unknowns:
        having = [side for side in rest if side.coeff(unknown, 1) != 0]
        if not having:
            continue
        pivot = min(having, key=lambda side: abs(side.coeff(unknown, 1)) != 1)
        rest.remove(pivot)
        head = pivot.coeff(unknown, 1)
        changed, moves = [], []
        for side in rest:
            here = side.coeff(unknown, 1)
            if here == 0:
                changed.append(side)
                continue
            if head.is_Rational and here.is_Rational:
                shared = sp.ilcm(head.p, here.p) if head.q == here.q == 1 else head * here
                fresh = sp.expand(side * abs(shared / here) - pivot * (shared / head) * sp.sign(shared / here))
            else:
                fresh = sp.expand(side * head - pivot * here)
            fresh = _cleaned(fresh, unknowns)
            changed.append(fresh)
            moves.append(fresh)
        rest = changed
        done.append(pivot)
        pivots.append(unknown)
        if moves:
            answers.add(
                f'Eliminar {unknown}',
                ordered_system([*done, *rest], unknowns),
                f'A las demás ecuaciones se les suma un múltiplo de la que empieza por {spoken(head * unknown)}.',
            )
        rest = [side for side in rest if side != 0]
        if any(not side.has(*unknowns) for side in rest):
            break
    false = next((side for side in rest if not side.has(*unknowns)), None)
    if false is not None:
        why = 'Una ecuación pide algo falso: el sistema es incompatible.'
        return answers.add('Contradicción', rf'0 \ne {L(-false)}', why)
    values, lines = {}, []
    for unknown, side in reversed(list(zip(pivots, done))):
        side = sp.expand(side.subs(values, simultaneous=True))
        value = -sp.expand(side - side.coeff(unknown, 1) * unknown) / side.coeff(unknown, 1)
        values[unknown] = simplest(sp.radsimp(sp.cancel(value)))
        lines.append(equation(unknown, values[unknown]))
    answers.found = [values]
    if len(lines) > 1:
        answers.add(
            'Sustituir hacia atrás', rows(*lines), 'De abajo arriba, a cada ecuación le queda una sola incógnita.'
        )
    return answers
