"""From an integrated equation to y = …, where y can be isolated."""

import sympy as sp
from sympy import Add, Mul, Pow, S, exp, log

from tv_board import equal
from tv_core import simplest, spoken, to_latex as L
from tv_ode_solutions import C, counter_of, said, singular_text, without_bars


def isolated_solutions(found, left, right, x, y, constants):
    """From left(y) = right(x) + C to y, where that can be done without choosing."""
    first = 'C_1' if left.has(log) else 'C'
    found.add(
        'Integrar los dos lados',
        equal(L(left), f'{L(right)} + {first}' if right != 0 else first),
        'Basta una constante: la de la izquierda pasa a la derecha.',
    )
    for way in (from_logarithms, from_power, from_inverse):
        result = way(left, right, x, y)
        if result is None:
            continue
        value, why, implicit = result
        if implicit:
            found.implicit = (implicit, value)
            found.singular = [root for root in constants if not gives_back(implicit - value, root, y, x)]
        else:
            found.explicit = [value]
            found.singular = [root for root in constants if not gives_back(y - value, root, y, x)]
        if constants and not found.singular and not implicit:
            why += (
                f' Con C = 0 vuelve la solución {y} = {spoken(constants[0])}.'
                if value.subs(C, 0) == constants[0]
                else ''
            )
        elif found.singular:
            why += f' Ningún valor de C da {singular_text(y, found.singular[0])}: se añade aparte.'
        last = said(found, y)
        if found.steps[-1]['latex'] != last:
            found.add(f'Despejar {y}' if not implicit else 'Simplificar', last, why.strip())
        return found
    if level := without_logarithms(left, right, y):
        found.implicit = (level[0], C * level[1])
        # Endless ones are named although C = 0 gives them: nobody sees y = πn in sen y = C·eˣ.
        found.singular = [
            root for root in constants if counter_of(root) or not gives_back(level[0] - C * level[1], root, y, x)
        ]
        why = 'C reúne ±e^(C₁).'
        if constants and not found.singular:
            why += ' Con C = 0 vuelve lo que se apartó.'
        return found.add('Quitar los logaritmos', said(found, y), why)
    found.implicit = (left, right + C)
    found.singular = constants
    if found.steps[-1]['latex'] != said(found, y):
        found.add('Solución implícita', said(found, y), why_implicit(left, y))
    return found


def why_implicit(left, y):
    if left.is_polynomial(y) and sp.degree(left, y) == 2:
        return f'Es de segundo grado en {y}: al despejar habría que elegir un signo.'
    return f'Se deja sin despejar {y}: la igualdad ya define las soluciones.'


def gives_back(relation, constant, y, x):
    """Whether some value of C turns the family into the constant solution."""
    here = relation.subs(y, constant)
    return any(sp.expand(here.subs(C, value)) == 0 for value in (0, 1, -1)) if here.has(x) else here.has(C)


def _logs(left, y):
    """k and the u with left = k·ln|u|, where u is a quotient of first-degree factors."""
    terms = []
    for term in Add.make_args(sp.expand(left, log=False)):
        factor, rest = term.as_independent(y, as_Add=False)
        if not isinstance(rest, log):
            return None
        terms.append((factor, without_bars(rest.args[0])))
    k = abs(terms[0][0]) if terms[0][0].is_number else terms[0][0]
    ratio = S.One
    for factor, inside in terms:
        if factor not in (k, -k):
            return None
        ratio *= inside if factor == k else 1 / inside
    above, below = sp.fraction(sp.together(ratio))
    if any(not part.is_polynomial(y) or sp.degree(part, y) > 1 for part in (above, below)):
        return None
    return k, above, below


def from_logarithms(left, right, x, y):
    found = _logs(left, y)
    if found is None:
        return None
    k, above, below = found
    growth = sp.powsimp(simplest(exponential_of(right / k, True)))
    above, below = sp.expand(above), sp.expand(below)
    a1, a0, b1, b0 = above.coeff(y, 1), above.coeff(y, 0), below.coeff(y, 1), below.coeff(y, 0)
    # (a₁y + a₀) = C·growth·(b₁y + b₀)
    if b1 == 0:
        return sp.expand(-a0 / a1) + C * growth, 'C reúne ±e^(C₁).', None
    if a1 == 0:
        return sp.expand(-b0 / b1) + C * exponential_of(-right / k, True), 'C reúne ±e^(C₁).', None
    why = 'C reúne las constantes que han ido saliendo.'
    if a0 == 0:
        return sp.cancel(-b0 / b1) / (1 + C * exponential_of(-right / k, True)), why, None
    if b0 == 0:
        return sp.cancel(-a0 / a1) / (1 + C * growth), why, None
    return simplest((C * growth * b0 - a0) / (a1 - C * growth * b1)), why, None


def without_logarithms(left, right, y):
    """u and g with u(y) = C·g, where the left side holds only logarithms: −ln|cos y| = C − x is cos y = C·eˣ. Else None."""
    terms = [term.as_independent(y, as_Add=False) for term in Add.make_args(sp.expand(left, log=False))]
    if any(not isinstance(rest, log) or not factor.is_number for factor, rest in terms):
        return None
    k = min((factor for factor, _ in terms), key=abs)
    if any(not (factor / k).is_Integer for factor, _ in terms):
        return None
    return Mul(*(without_bars(rest.args[0]) ** (factor / k) for factor, rest in terms)), exponential_of(right / k, True)


def exponential_of(power, on_both_sides=False):
    """e^power with its logarithms worked out: e^(2·ln|x| + x) is x²·eˣ. Signs go into the constant.

    `on_both_sides`: where u < 0 has no such power, as in √|u|, the bars stay.
    """
    factors = []
    for term in Add.make_args(sp.expand(power)):
        logarithm = next((part for part in Mul.make_args(term) if isinstance(part, log)), S.One)
        factor = term / logarithm
        if logarithm == 1 or factor.free_symbols & logarithm.free_symbols:
            factors.append(exp(term))
        else:
            keeps_bars = on_both_sides and not (factor.is_Rational and factor.q % 2)
            factors.append(Pow(logarithm.args[0] if keeps_bars else without_bars(logarithm.args[0]), factor))
    return Mul(*factors)


def from_power(left, right, x, y):
    factor, rest = left.as_independent(y, as_Add=False)
    inside, power = rest.as_base_exp()
    if rest == y:
        inside, power = y, S.One
    if not (power.is_Rational and inside.is_polynomial(y) and sp.degree(inside, y) == 1 and factor.is_number):
        if not left.is_polynomial(y) or sp.degree(left, y) != 2 or left.coeff(y, 1) != 0:
            return None
    side = sp.expand(right / factor) + C
    a1, a0 = sp.expand(inside).coeff(y, 1), sp.expand(inside).coeff(y, 0)
    if power == 1:
        return (side - a0) / a1, '', None
    if power.is_Integer and power % 2 == 0 and power > 0:
        return side, f'Se deja {spoken(inside**power)}: al despejar habría que elegir un signo.', inside**power
    if power.is_Integer and power < 0 and power % 2 == 0:
        return 1 / side, f'Se deja {spoken(inside**-power)}: al despejar habría que elegir un signo.', inside**-power
    value = Pow(side, 1 / power) if abs(power) != 1 else 1 / side
    return (value - a0) / a1, 'La constante se vuelve a llamar C.' if factor != 1 else '', None


_BACK = {sp.atan: sp.tan, sp.asin: sp.sin, sp.asinh: sp.sinh, sp.tan: sp.atan, sp.sinh: sp.asinh, sp.atanh: sp.tanh}


def from_inverse(left, right, x, y):
    factor, rest = left.as_independent(y, as_Add=False)
    side = sp.expand(right / factor) + C if factor.is_number else None
    if side is None:
        return None
    if isinstance(rest, exp):
        inside, value = rest.args[0], log(side)
    elif rest.func in _BACK:
        inside, value = rest.args[0], _BACK[rest.func](side)
    else:
        return None
    inside = sp.expand(inside)
    if not inside.is_polynomial(y) or sp.degree(inside, y) != 1:
        return None
    return sp.expand((value - inside.coeff(y, 0)) / inside.coeff(y, 1)), '', None
