"""A particular solution by undetermined coefficients."""

import sympy as sp
from sympy import Add, Mul, S, cos, exp, sin
from sympy.simplify.fu import TR8

from tv_board import rows
from tv_core import simplest, sym, to_latex as L
from tv_ode_solutions import PARTICULAR_FORM, derivatives
from tv_solutions import equation, listed

LETTERS = 'ABDFGHKMNPQRSU'  # C counts constants and E is a number


def _shape(term, x):
    """(a, b, k) when the term is a number times xᵏ·e^(ax)·(cos bx or sin bx)."""
    a, b, k = S.Zero, S.Zero, 0
    for factor in Mul.make_args(term):
        base, power = factor.as_base_exp()
        if not factor.has(x):
            continue
        if base == x and power.is_Integer and power > 0:
            k = int(power)
        elif not base.has(x) and power.is_polynomial(x) and sp.degree(power, x) == 1:
            a += power.coeff(x, 1) * (sp.log(base) if base is not S.Exp1 else 1)
        elif (
            isinstance(factor, (cos, sin))
            and b == 0
            and factor.args[0].is_polynomial(x)
            and sp.degree(factor.args[0], x) == 1
            and factor.args[0].subs(x, 0) == 0
        ):
            b = abs(factor.args[0].coeff(x, 1)) if factor.args[0].coeff(x, 1).is_number else factor.args[0].coeff(x, 1)
        else:
            return None
    return a, b, k


def undetermined_coefficients(problem, roots, found):
    x, y, g = problem.x, problem.y, problem.g
    flat = sp.expand(g)
    if flat.has(cos, sin) and any(_shape(term, x) is None for term in Add.make_args(flat)):
        flat = sp.expand(TR8(flat))
        if all(_shape(term, x) for term in Add.make_args(flat)):
            found.add(
                'Bajar las potencias',
                f'{L(g)} = {L(flat)}',
                'Los productos de senos y cosenos se escriben como suma de senos y cosenos.',
            )
    groups = {}
    for term in Add.make_args(flat):
        shape = _shape(term, x)
        if shape is None:
            return None
        a, b, k = shape
        groups[(a, b)] = max(groups.get((a, b), 0), k)
    letters = iter(LETTERS)
    guess, unknowns, resonance = S.Zero, [], False
    for (a, b), degree in groups.items():
        times = roots.get(a + b * S.ImaginaryUnit, 0)
        if b == 0:
            times = roots.get(a, 0)
        resonance |= times > 0
        inner = S.Zero
        for wave in [S.One] if b == 0 else [cos(b * x), sin(b * x)]:
            polynomial = S.Zero
            for power in range(degree, -1, -1):
                letter = sym(next(letters))
                unknowns.append(letter)
                polynomial += letter * x**power
            inner += polynomial * wave
        guess += x**times * exp(a * x) * inner
    if len(unknowns) > 10:
        return None
    why = (
        f'El término de la derecha ya está en la homogénea (resonancia), y por eso se multiplica por {x}.'
        if resonance
        else 'Se prueba la misma forma que tiene el lado derecho, con coeficientes por hallar.'
    )
    found.add(PARTICULAR_FORM, f'{y}_p = {L(guess)}', why)
    put_in = sp.expand(Add(*(c * part for c, part in zip(problem.coefficients, derivatives(guess, x, problem.order)))))
    values = _match(put_in - flat, unknowns, x)
    if values is None:
        return None
    names = listed([str(letter) for letter in unknowns])
    answers = r',\quad '.join(equation(letter, values[letter]) for letter in unknowns)
    found.add(
        f'Hallar {names}' if len(unknowns) < 5 else 'Hallar los coeficientes',
        rows(*dict.fromkeys([f'{L(_gathered(put_in, x))} = {L(flat)}', answers])),
        'Se sustituye en la ecuación y se igualan los coeficientes de cada función.',
    )
    return simplest(guess.subs(values))


def _gathered(expression, x):
    """What stands before each function of x, together."""
    groups = {}
    for term in Add.make_args(expression):
        factor, rest = term.as_independent(x, as_Add=False)
        groups[rest] = groups.get(rest, 0) + factor
    return Add(*(sp.factor_terms(factor) * rest for rest, factor in groups.items()))


def _match(difference, unknowns, x):
    groups = {}
    for term in Add.make_args(sp.expand(difference)):
        factor, rest = term.as_independent(x, as_Add=False)
        groups[rest] = groups.get(rest, 0) + factor
    solution = sp.linsolve(list(groups.values()), *unknowns)
    if not solution:
        return None
    values = dict(zip(unknowns, next(iter(solution))))
    return {letter: sp.S.Zero if value in unknowns else value for letter, value in values.items()}
