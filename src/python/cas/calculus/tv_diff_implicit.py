"""Implicit differentiation, with its steps."""

import sympy as sp

from tv_board import equal
from tv_core import UserError, factor_latex, result, simplest, spoken, step, sym, to_latex as L, variable_of
from tv_forms import fraction
from tv_print import sum_of


def implicit_derivative(equation, request):
    """y′ on the curve of an equation in x and y."""
    letters, named = equation.free_symbols, request.get('letters')
    x = variable_of(request, *(letters - {sym('y'), sym(named or 'y')}))
    others = sorted(letters - {x}, key=lambda symbol: (symbol.name != named, symbol.name != 'y', symbol.name))
    if not others:
        raise UserError('Para derivar una ecuación hacen falta dos variables, como en x^2 + y^2 = 1.')
    y = others[0]
    curve = equation.lhs - equation.rhs
    by_x, by_y = sp.expand(curve.diff(x)), sp.expand(curve.diff(y))
    if by_y == 0:
        raise UserError(f'La ecuación no depende de {y}.')
    prime = f"{L(y)}'" if x == sym('x') else rf'\frac{{d{L(y)}}}{{d{L(x)}}}'
    terms = [L(term) for term in by_x.as_ordered_terms() if term != 0]
    terms += [_times(term, prime) for term in by_y.as_ordered_terms()]
    found = simplest(sp.cancel(-by_x / by_y))
    above, below = fraction(found)
    reason = f'{y} depende de {x}: al derivar {y} aparece {y}′, por la regla de la cadena.'
    steps = [step('Derivar los dos lados', equal(sum_of(terms), '0'), reason)]
    if len(by_y.as_ordered_terms()) > 1 or by_x != 0:
        steps.append(
            step(
                f'Agrupar {y}′',
                equal(_times(by_y, prime), L(-by_x)),
                f'La ecuación es de primer grado en {y}′, aunque la curva no lo sea.',
            )
        )
    steps.append(
        step(
            f'Despejar {y}′',
            equal(prime, L(found)),
            (
                f'Vale donde {spoken(below)} ≠ 0. Donde se anula, la tangente puede ser vertical.'
                if below.has(x, y)
                else None
            ),
        )
    )
    return result(
        found,
        latex=f'{prime} = {L(found)}',
        numeric=False,
        steps=steps,
        inputLatex=rf"{L(equation)},\quad {prime} = \,?",
    )


def _times(factor, prime):
    if factor.could_extract_minus_sign() and not factor.is_Add:
        return f'-{_times(-factor, prime)}'
    return prime if factor == 1 else rf'{factor_latex(factor)}\, {prime}'
