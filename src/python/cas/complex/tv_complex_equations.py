"""Equations with conjugates, moduli or parts of complex unknowns: all of them make one real system in z = x + iy."""

from itertools import combinations

import sympy as sp
from sympy import Poly, Rational, S

from tv_board import rows
from tv_complex_parts import NO_METHOD, Digits, Parts, holds_at
from tv_core import UserError, spoken, sym
from tv_domain import conditions
from tv_equations import solve_equation
from tv_patience import within
from tv_regions import SPOKEN_SIGNS
from tv_root_checks import satisfies
from tv_solutions import Unknown, equation, listed
from tv_system_answers import Answers, system_latex
from tv_systems import solve_system

A_CURVE = 'La cumplen infinitos puntos: es una curva del plano complejo.'
ENDLESS = 'La cumplen infinitos puntos del plano complejo.'
PATIENCE = 8  # seconds


def solve_by_parts(typed, unknowns):
    """The solutions of some equations, given as the differences of their sides with nothing cancelled.

    None where every complex number solves them.
    """
    freed = [_for_its_part(whole, unknowns) for whole in typed]
    told, typed = [whole for whole in freed if whole not in typed], freed
    letters = _letters_for(unknowns, {symbol.name for whole in typed for symbol in whole.free_symbols})
    parts, real = Parts(letters), [letter for pair in letters.values() for letter in pair]
    sides = list(dict.fromkeys(_with_a_plus(side) for whole in typed for side in parts.equations(whole) if side != 0))
    if not sides and not parts.turning:
        return None
    names = listed([f'{unknown} = {spoken(x)} + i{spoken(y)}' for unknown, (x, y) in letters.items()])
    answers = Answers()
    if told:
        answers.add('Despejar', rows(*map(equation, told)), 'Cada ecuación depende de un solo número real.')
    answers.add(
        f'Escribir {names}',
        rows(*(equation(parts.shown(side)) for side in sides)),
        'Un número complejo es 0 cuando lo son sus dos partes.',
    )
    polynomials = list(dict.fromkeys(_with_a_plus(parts.polynomial(side)) for side in sides))
    if polynomials != sides:
        answers.add(
            'Quitar las raíces',
            rows(*(equation(side) for side in polynomials)),
            'Al elevar al cuadrado puede aparecer alguna solución falsa: habrá que comprobar.',
        )
    others = sp.Tuple(*polynomials).free_symbols - set(real)
    polynomials = [side for side in polynomials if side != 0]
    if others:
        inner = _with_letters([] if parts.turning else polynomials, real, others)
    elif len(real) == 2:
        inner = within(PATIENCE, lambda: _points(polynomials, *real, parts.turning, typed, letters))
    else:
        inner = _of_several(polynomials, real)
    if inner is None:
        raise UserError(NO_METHOD)
    answers.steps += inner.steps
    answers.warnings += inner.warnings
    found = [
        {unknown: values[x] + S.ImaginaryUnit * values[y] for unknown, (x, y) in letters.items()}
        for values in inner.found
    ]
    found = list({tuple(values.values()): values for values in found}.values())
    answers.found = found if others else [values for values in found if all(holds_at(one, values) for one in typed)]
    if len(answers.found) < len(found):
        why = 'Al sustituir en las ecuaciones originales, no se cumplen todas.'
        answers.add('Descartar soluciones', system_latex(answers, unknowns, True), why)
    return answers


def _for_its_part(whole, unknowns):
    """ln |z| = 0 as |z| = 1: an equation in one part of its unknowns, whose values are real whatever that part is."""
    plain = whole.doit()
    for part in sorted(plain.atoms(sp.re, sp.im, sp.Abs), key=sp.default_sort_key):
        value = sp.Dummy(positive=True) if isinstance(part, sp.Abs) else sp.Dummy(real=True)
        inside = plain.subs(part, value)
        if inside.free_symbols == {value} and not inside.is_rational_function(value) and inside.is_extended_real:
            letter = Unknown(sp.Dummy(real=True), n=sp.Dummy(integer=True))
            way = solve_equation(inside.subs(value, letter.symbol), S.Zero, letter, brief=True)
            roots = [root for root in way.roots if satisfies(inside.subs(value, letter.symbol), S.Zero, letter, root)]
            if not (way.always or way.warnings or any(root.free_symbols for root in roots)):
                return sp.Mul(*(part - root for root in roots))
    return whole


def _with_a_plus(side):
    return -side if side.could_extract_minus_sign() else side


def _letters_for(unknowns, taken):
    """z = x + iy, and w = u + iv beside it, of letters that are not taken."""
    letters = {}
    for unknown in unknowns:
        pair = next((pair for pair in ('xy', 'uv', 'ab', 'cd', 'pq', 'rs') if not taken & {*pair}), None)
        if pair is None:
            raise UserError(NO_METHOD)
        taken = taken | {*pair}
        letters[unknown] = tuple(map(sym, pair))
    return letters


def _points(sides, x, y, turning, typed, letters):
    """The single points at which all sides are 0. Whole curves of them are refused, once a point of one solves the equations."""
    z = next(iter(letters))

    def holds(a, b):
        return all(holds_at(one, {z: a + S.ImaginaryUnit * b}) for one in typed)

    if not sides:
        if any(holds(S(a) / 7, S(b) / 7) for a in (-30, -4, 5, 29) for b in (-31, -3, 6, 27)):
            raise UserError(ENDLESS)
        return None
    shared = sides[0]
    for side in sides[1:]:
        shared = sp.gcd(shared, side, x, y, extension=True)
    answers = Answers()
    for curve, _ in sp.factor_list(shared, x, y, extension=True)[1]:
        along, across = (x, y) if curve.has(y) else (y, x)
        edges = [curve.diff(across), Poly(curve, across).LC(), *turning]
        if any(holds(*point) for point in _one_on_each_arc(curve, edges, along, across, x)):
            raise UserError(A_CURVE)
        alone = [  # x² + y² = 0 is no curve, but its point (0, 0)
            values
            for edge in edges
            if edge.has(x, y) and not sp.gcd(curve, edge, x, y, extension=True).has(x, y)
            for values in _meeting([curve, edge], x, y).found
            if holds(values[x], values[y])
        ]
        answers.found += alone
        which = 'Solo algún punto suelto' if alone else 'Ninguno de sus puntos'
        answers.add('Comprobar los puntos', equation(curve), f'{which} cumple las ecuaciones originales.')
    rest = [sp.quo(side, shared, x, y, extension=True) for side in sides] if shared.has(x, y) else sides
    if all(side.has(x, y) for side in rest):
        inner = _meeting(rest, x, y)
        answers.steps, answers.found = inner.steps, [*answers.found, *inner.found]
    return answers


def _meeting(sides, x, y):
    """The finitely many points at which polynomials without a common factor are 0; two of them may be enough to find these."""
    pairs = sorted(combinations(sides, 2), key=lambda pair: sum(Poly(side, x, y).total_degree() for side in pair))
    chosen = next((pair for pair in pairs if not sp.gcd(*pair, x, y, extension=True).has(x, y)), sides)
    answers = solve_system([(side, S.Zero) for side in chosen], [x, y])
    if any(len(values) < 2 or sp.Tuple(*values.values()).free_symbols for values in answers.found):
        raise UserError(NO_METHOD)
    return answers


def _one_on_each_arc(curve, edges, along, across, x):
    """A point of the curve in each stretch between the places where it turns back, or where one of the edges is 0."""
    places = set()
    for edge in edges:
        meeting = sp.resultant(curve, edge, across) if edge.has(across) else edge
        if meeting.has(along):
            places.update(_real_roots(sp.sqf_part(meeting, along, extension=True), along))
    places = sorted(places) or [S.Zero]
    middles = [(low + high) / 2 for low, high in zip(places, places[1:])]
    for place in (places[0] - 1, *middles, places[-1] + 1):
        for root in _real_roots(curve.subs(along, place), across):
            yield (place, root) if along == x else (root, place)


def _real_roots(polynomial, letter):
    """Of a polynomial without multiple roots, as fractions that agree to sixty digits."""
    factors = [Digits.mpmathify(factor.evalf(90)) for factor in Poly(polynomial, letter).all_coeffs()]
    roots = Digits.polyroots(factors, maxsteps=200, extraprec=300) if len(factors) > 1 else []
    return [Rational(str(root.real)) for root in map(Digits.mpc, roots) if abs(root.imag) <= 1e-50 * (1 + abs(root.real))]


def _with_letters(sides, real, others):
    """The general case. It needs an equation for each part.

    After squaring it cannot be told: which solutions are false hangs on the letters.
    """
    if len(sides) < len(real):
        raise UserError(f'Con letras no sé decir qué puntos la cumplen: da un valor a {listed(sorted(map(spoken, others)))}.')
    answers = solve_system([(side, S.Zero) for side in sides], real)
    if not answers.found or any(len(values) < len(real) for values in answers.found):
        raise UserError(NO_METHOD)
    names, many = listed(sorted(map(spoken, others))), len(others) > 1
    answers.warnings = [f'Se supone que {names} {"son números reales" if many else "es un número real"}.']
    needs = conditions(sp.Tuple(*(value for values in answers.found for value in values.values())), *others)
    if needs:
        said = [f'{spoken(inside)} {SPOKEN_SIGNS[sign]} 0' for inside, sign in needs]
        answers.warnings.append(f'Vale si {listed(said)}.')
    if any(sum(powers) and factor.free_symbols for side in sides for powers, factor in Poly(side, *real).terms()):
        answers.warnings.append(f'Es el caso general: algún valor de {names} puede dar otro resultado.')
    return answers


def _of_several(sides, real):
    answers = solve_system([(side, S.Zero) for side in sides], real)
    if any(len(values) < len(real) or sp.Tuple(*values.values()).free_symbols for values in answers.found):
        raise UserError('El sistema tiene infinitas soluciones.')
    return answers
