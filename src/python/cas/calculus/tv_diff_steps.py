"""Derivatives with their steps: of any order, of matrices, and of functions defined by an integral."""

from itertools import combinations

import sympy as sp
from sympy import Mul, S

from tv_board import equal
from tv_core import (
    UserError,
    free,
    parse,
    result,
    same_value,
    simplest,
    spoken,
    step,
    steps_ending_in,
    sym,
    to_latex as L,
    typed_latex,
    variable_of,
)
from tv_derived import derivative_at
from tv_diff_board import CHAIN, RULE, DerivativeBoard
from tv_diff_implicit import implicit_derivative
from tv_diff_latex import primed
from tv_forms import fraction, with_plain_bars
from tv_reading import with_integrals_held
from tv_values import exact_at

MOST_STEPS = 8
HIGHEST_ORDER = 20


def op_diff(request):
    """The derivative of `expr` with respect to `var`, `order` times, or its value at a `point`; of an equation, y′."""
    if '=' in str(request.get('expr')):
        free('xy')  # y depends on x there, also where it holds a formula
    names = {name: sym(name) for name in [str(request.get('var') or '').strip()] if name.isalpha()}
    by = variable_of(request)
    f = with_integrals_held(by, lambda: parse(request.get('expr', ''), names))
    if f.has(sp.Integral) and not (isinstance(f, sp.Expr) and not f.is_Matrix and _loses_its_integrals(f, by)):
        f = parse(request.get('expr', ''), names)
    if isinstance(f, sp.Eq):
        return implicit_derivative(f, request)
    if not isinstance(f, (sp.Expr, sp.MatrixBase)):
        raise UserError('Solo se pueden derivar funciones, no condiciones.')
    x = by if f.has(sp.Integral) else variable_of(request, f)
    order = _order(request)
    power = f'^{{{order}}}' if order > 1 else ''
    question = rf'\frac{{d{power}}}{{d{L(x)}{power}}}\left({typed_latex(request["expr"])}\right)'
    if isinstance(f, sp.MatrixBase):
        return result(f.diff(x, order), inputLatex=question)
    derivatives, steps = [f], []
    for _ in range(order):
        value, told = derivative(derivatives[-1], x)
        if not f.has(sp.sign, sp.Heaviside, sp.DiracDelta):  # a corner, where there is no second derivative
            value = value.replace(sp.DiracDelta, lambda *_: S.Zero)
        derivatives.append(value)
        steps = told if order == 1 else steps + [told]
    found = derivatives[-1]
    if order > 1:
        steps = _one_after_another(derivatives, steps, x)
    warnings = _corners(derivatives, x)
    if order == 1 and not f.has(sp.Integral) and same_value(found, sp.diff(f, x)) is False:
        found, steps = sp.diff(f, x), []
        warnings.append('No se muestran los pasos: la comprobación numérica no los confirmó.')
    steps = steps_ending_in(steps, L(found))
    if request.get('point'):
        point = parse(request['point'])
        value = derivative_at('f', f, x, order, point)
        place = rf'\Big|_{{{L(x)}={L(point)}}}'
        steps = steps and [*steps, step(f'Valor en {x} = {spoken(point)}', equal(L(found) + place, L(value)))]
        return result(value, steps=steps, inputLatex=question + place)
    return result(found, steps=steps, warnings=warnings, inputLatex=question)


def _corners(derivatives, x):
    """Where a derivative has no value, though the last formula does not show it: |x|″ is 0, but not at 0."""
    walls = [
        {bars.args[0] for bars in one.atoms(sp.Abs) if bars.has(x) and one.has(1 / bars)} for one in derivatives[1:]
    ]
    hidden = set().union(*walls) - walls[-1]
    hidden |= {one - other for part in derivatives[0].atoms(sp.Max, sp.Min) for one, other in combinations(part.args, 2)}
    return [f'Vale donde {spoken(inside)} ≠ 0.' for inside in sorted(hidden, key=str) if inside.has(x)]


def derivative(f, x):
    """f′ in textbook form, and the steps that lead to it."""
    if not f.has(x):
        return S.Zero, [
            step('Derivada de una constante', equal(primed(f), '0'), f'No depende de {x}: no cambia cuando {x} cambia.')
        ]
    if f == x:
        return S.One, [
            step(f'Derivada de {x}', equal(primed(f), '1'), 'La recta y = x sube 1 por cada unidad que avanza.')
        ]
    if f.has(sp.Integral):
        return _by_fundamental_theorem(f, x)
    for detail in (True, False):
        board = DerivativeBoard(x, detail)
        raw = board.whole(f)
        if len(board.lines) < MOST_STEPS:
            break
    found = simplest(with_plain_bars(raw) if f.has(sp.Abs) and not f.has(sp.sign) else raw)
    steps = [line.step() for line in board.lines]
    if L(found) != L(raw) or not steps_ending_in(steps, L(found)):
        last = steps[-1]['latex'].removesuffix(r'\end{aligned}').split('=')[-1] if steps else ''
        is_same = sorted(last.split()) == sorted(L(found).split())
        title = 'Ordenar los términos' if is_same else 'Simplificar'
        steps.append(step(title, equal('', L(found)), _what_was_joined(raw, found)))
    others = sorted((symbol.name for symbol in f.free_symbols - {x}))
    if others and steps and 'why' not in steps[0]:
        names = ' y '.join([', '.join(others[:-1]), others[-1]] if len(others) > 1 else others)
        steps[0][
            'why'
        ] = f'Se deriva respecto de {x}: {names} cuenta{"n" if len(others) > 1 else ""} como número{"s" if len(others) > 1 else ""}.'
    return found, steps


def _loses_its_integrals(f, x):
    """Whether they stand only in a sum, with constant factors."""
    letters = {integral: sp.Dummy() for integral in f.atoms(sp.Integral)}
    return not any(f.xreplace(letters).diff(letter).has(x, *letters.values()) for letter in letters.values())


def _by_fundamental_theorem(f, x):
    letters = {integral: sp.Dummy() for integral in sorted(f.atoms(sp.Integral), key=str)}
    plain, steps = f.xreplace(letters), []
    total = derivative(plain.xreplace(dict.fromkeys(letters.values(), S.Zero)), x)[0]
    for integral, letter in letters.items():
        t, low, high = integral.limits[0]
        at_high, at_low = (
            exact_at(integral.function, {t: end}) * derivative(end, x)[0] if end.has(x) else S.Zero
            for end in (high, low)
        )
        why = 'El integrando en cada límite, por la derivada de ese límite; el de abajo resta.'
        steps.append(step('Teorema fundamental del cálculo', equal(primed(integral), L(at_high - at_low)), why))
        total += plain.diff(letter) * (at_high - at_low)
    if not steps_ending_in(steps, L(total)):
        steps.append(step(f'{RULE} de la suma', equal(primed(f), L(total))))
    return total, steps


def _order(request):
    order = parse(str(request.get('order') or 1))
    if not order.is_Integer or not 1 <= order <= HIGHEST_ORDER:
        raise UserError(f'El orden de la derivada debe ser un número entero de 1 a {HIGHEST_ORDER}.')
    return int(order)


def _one_after_another(derivatives, told, x):
    names = ['', 'Primera', 'Segunda', 'Tercera', 'Cuarta', 'Quinta', 'Sexta']
    steps = []
    for k, value in enumerate(derivatives[1:], 1):
        mark = "'" * k if k < 4 else f'^{{({k})}}'
        title = f'{names[k]} derivada' if k < len(names) else f'Derivada {k}.ª'
        rules = [line['title'] for line in told[k - 1] if line['title'].startswith((RULE, CHAIN))]
        steps.append(step(title, equal(f'f{mark}({L(x)})', L(value)), f'{rules[-1]}.' if rules else None))
    return steps[-MOST_STEPS:]


def _what_was_joined(raw, found):
    if raw.is_Add and found.is_Mul:
        shared = [
            factor
            for factor in found.args
            if not factor.is_Add and not factor.is_number and not fraction(factor)[1].has(*factor.free_symbols)
        ]
        text = spoken(Mul(*shared))
        if shared and len(text) <= 20:
            return f'Los {"dos " if len(raw.args) == 2 else ""}términos tienen el factor {text}.'
    return None
