"""Differential equations of first order, by their type. Each method looks at y′ = f(x, y) and answers None when it does not fit."""

from dataclasses import dataclass, field

import sympy as sp
from sympy import Abs, Add, Mul, Pow, S, exp, log

from tv_board import equal, rows
from tv_core import UserError, same_value, simplest, spoken, step, sym, to_latex as L
from tv_equations import solve_equation
from tv_patience import within
from tv_primitives import antiderivative
from tv_print import sum_of
from tv_solutions import OR, Unknown, bracketed, equation


@dataclass
class Solutions:
    """What solving a differential equation gives. `explicit` holds y = …; `implicit` a pair left = right in x, y and C."""

    steps: list = field(default_factory=list)
    explicit: list = field(default_factory=list)
    implicit: tuple = None
    parametric: list = field(default_factory=list)  # curves ((x, x(p)), (y, y(p))), with p = y′
    constants: tuple = ()
    singular: list = field(default_factory=list)  # solutions that no value of C gives
    technique: str = ''
    warnings: list = field(default_factory=list)
    many_through_a_point: bool = False  # the equation allows several slopes there
    roots_of_letters: bool = False  # whether the form depends on the letters being positive

    def add(self, title, latex, why=None):
        self.steps.append(step(title, latex, why))
        return self


@dataclass(frozen=True)
class FirstOrder:
    """M(x, y) + N(x, y)·y′ = 0, also as y′ = f(x, y); `y` is a plain symbol."""

    x: sp.Symbol
    y: sp.Symbol
    f: sp.Expr
    m: sp.Expr
    n: sp.Expr
    typed_differentials: bool = False


C = sym('C')
PATIENCE = 2  # seconds for one integral


def first_order(problem):
    """The solutions by the first method that fits, or None."""
    for method in METHODS:
        found = method(problem)
        if found is not None:
            return found
    return None


def said(solutions, y):
    """The solutions as the answer shows them."""
    if solutions.implicit:
        parts = [equation(*solutions.implicit)]
    else:
        parts = [equation(y, value) for value in solutions.explicit]
    parts += [rf'\begin{{cases}}{equation(*a)}\\ {equation(*b)}\end{{cases}}' for a, b in solutions.parametric]
    parts += [equation(y, value) for value in solutions.singular]
    line = OR.join(parts)
    return (
        line
        if len(parts) < 3 and len(line) < 120
        else rows(*(part + (r'\quad\text{o}' if part != parts[-1] else '') for part in parts))
    )


def primitive(f, x):
    """An antiderivative; the integral itself where none is known."""
    positive = {letter: sp.Symbol(letter.name, positive=True) for letter in f.free_symbols | {x}}
    for letters in ({}, positive):  # √(x·y) has one only where both are positive
        try:
            found = within(PATIENCE, lambda: antiderivative(f.subs(letters), x.subs(letters), constant=False)[0])
        except UserError:
            continue
        if found is None:
            break
        return found.subs({symbol: letter for letter, symbol in letters.items()})
    return sp.Integral(f, x)


def derivatives(f, x, order):
    """f, f′, f″ … one at a time: SymPy rewrites the result when asked for several at once, which takes long."""
    found = [f]
    for _ in range(order):
        found.append(sp.diff(found[-1], x))
    return found


def without_bars(expression):
    return expression.replace(Abs, lambda inside: inside)


# --- separable -----------------------------------------------------------------------------------------------------


def only_x(problem):
    if problem.f.has(problem.y):
        return None
    x, y = problem.x, problem.y
    found = Solutions(technique='Integración directa', constants=(C,))
    found.explicit = [primitive(problem.f, x) + C]
    return found.add('Integrar los dos lados', said(found, y), f'El lado derecho solo tiene {x}: basta una primitiva.')


def parted(f, x, y):
    """f as g(x)·h(y), or None."""
    f = sp.expand(f, power_base=False, deep=False) if not f.is_Mul else f
    f = sp.factor(sp.powsimp(f) if f.has(exp) else f)
    in_x, in_y = [], []
    for factor in Mul.make_args(f):
        base, power = factor.as_base_exp()
        pieces = (
            [exp(term) for term in Add.make_args(sp.expand(power))] if base is S.Exp1 and power.is_Add else [factor]
        )
        for piece in pieces:
            if piece.has(x) and piece.has(y):
                return None
            (in_y if piece.has(y) else in_x).append(piece)
    return Mul(*in_x), Mul(*in_y)


def separable(problem):
    x, y = problem.x, problem.y
    factors = parted(problem.f, x, y)
    if factors is None:
        return None
    g, h = factors
    numbers, rest = h.as_independent(y, as_Add=False)
    g, h = g * numbers, rest
    if g.could_extract_minus_sign() and len(Mul.make_args(h)) > 1:  # y(1 − y) reads better than −y(y − 1)
        turned = next((factor for factor in Mul.make_args(h) if factor.is_Add and factor.is_polynomial(y)), None)
        if turned is not None:
            g, h = -g, h / turned * sp.expand(-turned)
    found = Solutions(technique='Variables separables', constants=(C,))
    constants = [root for root in zeros_of(h, y) if not root.has(x)]
    why = f'Se pasa a la izquierda lo que tiene {y}.'
    if constants:
        names = (
            (' e ' if y.name == 'y' else ' y ').join(f'{y} = {spoken(root)}' for root in constants)
            if len(constants) < 3
            else 'algunas constantes'
        )
        why = f'Al dividir entre {spoken(h)} se {"aparta la solución" if len(constants) == 1 else "apartan"} {names}. Habrá que recuperarla{"s" if len(constants) > 1 else ""}.'
    found.add('Separar variables', f'{_differential(1 / h, y)} = {_differential(g, x)}', why)
    left, right = primitive(simplest(1 / h), y), primitive(g, x)
    return _isolated(found, left, right, x, y, constants)


def zeros_of(h, y):
    """The constant solutions: where h(y) is 0."""
    if not h.has(y):
        return []
    try:
        roots = solve_equation(h, S.Zero, Unknown(y), depth=1).roots
    except Exception:
        return []
    return [
        root for root in roots if not root.has(sp.Float) and not any(symbol.is_integer for symbol in root.free_symbols)
    ]


def _differential(factor, variable):
    above, below = sp.fraction(sp.together(factor))
    if above.could_extract_minus_sign() and below == 1 and above.is_Add:
        above, below = sp.expand(above), below
    d = f'd{L(variable)}'
    top = d if above == 1 else rf'{bracketed(above) if above.is_Add else L(above)}\,{d}'
    if above == -1:
        top = f'-{d}'
    return top if below == 1 else rf'\frac{{{top}}}{{{L(below)}}}'


def _isolated(found, left, right, x, y, constants):
    """From left(y) = right(x) + C to y, where that can be done without choosing."""
    first = 'C_1' if left.has(log) else 'C'
    found.add(
        'Integrar los dos lados',
        equal(L(left), f'{L(right)} + {first}' if right != 0 else first),
        'Basta una constante: la de la izquierda pasa a la derecha.',
    )
    for way in (_from_logarithms, _from_power, _from_inverse):
        result = way(left, right, x, y)
        if result is None:
            continue
        value, why, implicit = result
        if implicit:
            found.implicit = (implicit, value)
            found.singular = [root for root in constants if not _gives(implicit - value, root, y, x)]
        else:
            found.explicit = [value]
            found.singular = [root for root in constants if not _gives(y - value, root, y, x)]
        if constants and not found.singular and not implicit:
            why += (
                f' Con C = 0 vuelve la solución {y} = {spoken(constants[0])}.'
                if value.subs(C, 0) == constants[0]
                else ''
            )
        elif found.singular:
            why += f' Ningún valor de C da {y} = {spoken(found.singular[0])}: se añade aparte.'
        last = said(found, y)
        if found.steps[-1]['latex'] != last:
            found.add(f'Despejar {y}' if not implicit else 'Simplificar', last, why.strip())
        return found
    found.implicit = (left, right + C)
    found.singular = constants
    if found.steps[-1]['latex'] != said(found, y):
        found.add('Solución implícita', said(found, y), _why_implicit(left, y))
    return found


def _why_implicit(left, y):
    if left.is_polynomial(y) and sp.degree(left, y) == 2:
        return f'Es de segundo grado en {y}: al despejar habría que elegir un signo.'
    return f'Se deja sin despejar {y}: la igualdad ya define las soluciones.'


def _gives(relation, constant, y, x):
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


def _from_logarithms(left, right, x, y):
    found = _logs(left, y)
    if found is None:
        return None
    k, above, below = found
    growth = sp.powsimp(simplest(_exponential(right / k)))
    above, below = sp.expand(above), sp.expand(below)
    a1, a0, b1, b0 = above.coeff(y, 1), above.coeff(y, 0), below.coeff(y, 1), below.coeff(y, 0)
    # (a₁y + a₀) = C·growth·(b₁y + b₀)
    if b1 == 0:
        return sp.expand(-a0 / a1) + C * growth, 'C reúne ±e^(C₁).', None
    why = 'C reúne las constantes que han ido saliendo.'
    if a0 == 0:
        return sp.cancel(-b0 / b1) / (1 + C * _exponential(-right / k)), why, None
    if b0 == 0:
        return sp.cancel(-a0 / a1) / (1 + C * growth), why, None
    return simplest((C * growth * b0 - a0) / (a1 - C * growth * b1)), why, None


def _exponential(power):
    """e^power with its logarithms worked out: e^(2·ln|x| + x) is x²·eˣ. Signs go into the constant."""
    factors = []
    for term in Add.make_args(sp.expand(power)):
        factor, rest = term.as_coeff_Mul()
        factors.append(Pow(without_bars(rest.args[0]), factor) if isinstance(rest, log) else exp(term))
    return Mul(*factors)


def _from_power(left, right, x, y):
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


def _from_inverse(left, right, x, y):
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
    if not inside.is_polynomial(y) or sp.degree(inside, y) != 1:
        return None
    return sp.expand((value - inside.coeff(y, 0)) / inside.coeff(y, 1)), '', None


# --- linear and Bernoulli ------------------------------------------------------------------------------------------


def linear_parts(problem):
    """p and q of y′ + p·y = q, or None."""
    f, y = sp.expand(problem.f), problem.y
    if not f.is_polynomial(y) or sp.degree(f, y) > 1:
        return None
    return simplest(-f.coeff(y, 1)), simplest(f.coeff(y, 0))


def linear(problem):
    x, y = problem.x, problem.y
    parts = linear_parts(problem)
    if parts is None:
        return None
    p, q = parts
    found = Solutions(technique='Lineal de primer orden', constants=(C,))
    _normal_form(found, problem, p, q)
    found.explicit = [_by_integrating_factor(found, p, q, x, y)]
    return found.add(
        f'Despejar {y}', said(found, y), 'La constante también se divide: por eso se escribe al integrar y no al final.'
    )


def _normal_form(found, problem, p, q):
    y = problem.y
    if problem.n != 1 or sp.expand(problem.m - (p * y - q)) != 0 or problem.typed_differentials:
        found.add('Forma normal', f'{_lhs(y, p)} = {L(q)}', f'Con {y}′ sola, se ve qué multiplica a {y}.')


def _lhs(y, p):
    if p == 0:
        return f"{L(y)}'"
    if p == 1:
        return f"{L(y)}' + {L(y)}"
    if p == -1:
        return f"{L(y)}' - {L(y)}"
    negative = p.could_extract_minus_sign()
    size = -p if negative else p
    return f"{L(y)}' {'-' if negative else '+'} {L(size * y)}"


def _by_integrating_factor(found, p, q, x, y):
    """Solves y′ + p·y = q, telling the steps up to μ·y = …; gives y."""
    inner = primitive(p, x)
    mu = _exponential(inner)
    why = f'En {y}′ + p·{y} = q, μ = e^(∫p dx) convierte el lado izquierdo en la derivada de un producto.'
    if inner.has(Abs):
        why += f' Se toma {x} > 0.' if inner.has(Abs(x)) else ''
    shown = rf'e^{{{_integral(p, x)}}}'
    found.add('Factor integrante', equal(r'\mu', shown, L(mu)), why)
    product = simplest(sp.powsimp(sp.expand(mu * q)))
    found.add('Multiplicar por μ', equal(rf"\left({L(mu * y)}\right)'", L(product)), None)
    right = primitive(product, x)
    found.add('Integrar los dos lados', equal(L(mu * y), f'{L(right)} + C' if right != 0 else 'C'))
    return _spread(right, mu) + C / mu


def _spread(right, mu):
    return simplest(sp.powsimp(sp.expand(right / mu)))


def _integral(f, x):
    above, below = sp.fraction(f)
    if below != 1 and above == 1:
        return rf'\int \frac{{d{L(x)}}}{{{L(below)}}}'
    if f == 1:
        return rf'\int d{L(x)}'
    return rf'\int {bracketed(f) if f.is_Add else L(f)}\,d{L(x)}'


def bernoulli_parts(problem):
    """p, q and n of y′ + p·y = q·yⁿ, or None."""
    f, y = sp.expand(problem.f), problem.y
    powers = {}
    for term in Add.make_args(f):
        factor, rest = term.as_independent(y, as_Add=False)
        base, power = (y, S.One) if rest == y else rest.as_base_exp()
        if base != y or not power.is_number:
            return None
        powers[power] = powers.get(power, 0) + factor
    p = -powers.pop(S.One, S.Zero)
    if len(powers) != 1:
        return None
    n, q = powers.popitem()
    return simplest(p), simplest(q), n


def bernoulli(problem):
    x, y = problem.x, problem.y
    parts = bernoulli_parts(problem)
    if parts is None:
        return None
    p, q, n = parts
    v = sym('v' if 'v' not in (x.name, y.name) else 'w')
    found = Solutions(technique='Ecuación de Bernoulli', constants=(C,))
    lost = f' Se aparta {y} = 0, que también es solución.' if n > 0 else ''
    divided = rf"\frac{{{L(y)}'}}{{{L(y**n)}}}" if n > 0 else f"{L(y**-n)} {L(y)}'"
    second = L(p * y ** (1 - n))
    found.add(
        f'Dividir entre {spoken(y**n)}' if n > 0 else f'Multiplicar por {spoken(y**-n)}',
        f'{divided if p == 0 else sum_of([divided, second])} = {L(q)}',
        f'Es de Bernoulli, con exponente {spoken(n)}.{lost}',
    )
    m = 1 - n
    vp, vq = simplest(m * p), simplest(m * q)
    found.add(
        f'Cambio {v} = {spoken(y**m)}',
        f'{_lhs(v, vp)} = {L(vq)}',
        f'{v}′ = {spoken(m * y ** (m - 1))}·{y}′: con ese cambio la ecuación es lineal.',
    )
    value = _by_integrating_factor(found, vp, vq, x, v)
    found.add(f'Despejar {v}', equation(v, value))
    if m.is_Integer and m % 2 == 0:
        found.implicit = (y ** abs(m), value if m > 0 else 1 / value)
    elif m.is_Integer and abs(m) == 1:
        found.explicit = [1 / value if m == -1 else value]
    else:
        found.explicit = [Pow(value, 1 / m)]
    found.singular = [S.Zero] if n > 0 else []
    return found.add(
        'Deshacer el cambio', said(found, y), f'Ningún valor de C da {y} = 0: se añade aparte.' if n > 0 else None
    )


# --- exact ---------------------------------------------------------------------------------------------------------


def exact(problem):
    return _as_exact(problem, problem.m, problem.n, Solutions(technique='Ecuación exacta', constants=(C,)))


def crossed_derivatives(m, n, x, y):
    """∂M/∂y, ∂N/∂x and whether they are equal."""
    a, b = sp.expand(sp.diff(m, y)), sp.expand(sp.diff(n, x))
    return a, b, a == b or bool(same_value(a, b) and within(PATIENCE, lambda: sp.simplify(a - b)) == 0)


def _as_exact(problem, m, n, found):
    x, y = problem.x, problem.y
    crossed, _, are_equal = crossed_derivatives(m, n, x, y)
    if not are_equal:
        return None
    shown = L(crossed)
    found.add(
        'Comprobar que es exacta',
        rf'\begin{{aligned}}\frac{{\partial}}{{\partial {L(y)}}}\left({L(m)}\right) &= {shown}\\[4pt] '
        rf'\frac{{\partial}}{{\partial {L(x)}}}\left({L(n)}\right) &= {shown}\end{{aligned}}',
        'Si las derivadas cruzadas coinciden, los dos coeficientes son las parciales de una misma función F.',
    )
    partial = sp.expand(primitive(m, x))
    rest = simplest(sp.expand(n - sp.diff(partial, y)))
    if rest.has(x):
        rest = sp.simplify(rest)
        if rest.has(x):
            return None
    found.add(
        f'Integrar respecto de {x}',
        rf'F = {L(partial)} + \varphi({L(y)})',
        f'La parcial de F respecto de {x} es el coeficiente de d{x}. La «constante» puede depender de {y}.',
    )
    phi = primitive(rest, y) if rest != 0 else S.Zero
    found.add(
        'Hallar φ',
        rows(
            (
                rf"{L(sp.diff(partial, y))} + \varphi'({L(y)}) = {L(n)}"
                if sp.diff(partial, y) != 0
                else rf"\varphi'({L(y)}) = {L(n)}"
            ),
            rf'\varphi({L(y)}) = {L(phi)}',
        ),
        f'La parcial de F respecto de {y} es el coeficiente de d{y}.',
    )
    found.implicit = (partial + phi, C)
    return found.add(
        'Solución implícita', said(found, y), 'La ecuación dice dF = 0: F no cambia a lo largo de cada solución.'
    )


def factor_rate(problem):
    """(letter, μ′/μ) of an integrating factor μ that depends on one letter only, or None."""
    x, y, m, n = problem.x, problem.y, problem.m, problem.n
    gap = sp.diff(m, y) - sp.diff(n, x)
    for letter, other, ratio in ((x, y, sp.cancel(gap / n)), (y, x, sp.cancel(-gap / m) if m != 0 else y * x)):
        if not ratio.has(other):
            return letter, ratio
    return None


def with_factor(problem):
    rate = factor_rate(problem)
    if rate is None:
        return None
    letter, ratio = rate
    mu = _exponential(primitive(ratio, letter))
    found = Solutions(technique='Factor integrante', constants=(C,))
    found.add(
        'Factor integrante',
        equal(r'\mu', rf'e^{{{_integral(simplest(ratio), letter)}}}', L(mu)),
        f'Las derivadas cruzadas no coinciden, pero su diferencia deja un factor que solo depende de {letter}.',
    )
    if letter == problem.y:
        found.singular = [root for root in zeros_of(1 / mu, letter) if problem.m.subs(letter, root) == 0]
    return _as_exact(problem, sp.expand(mu * problem.m), sp.expand(mu * problem.n), found)


# --- changes of variable -------------------------------------------------------------------------------------------


def is_homogeneous(problem):
    x, y, f = problem.x, problem.y, problem.f
    return f != 0 and bool(same_value(S.One, f.subs({x: 2 * x, y: 2 * y}, simultaneous=True) / f))


def homogeneous(problem):
    x, y = problem.x, problem.y
    if not is_homogeneous(problem):
        return None
    v = sym('v' if 'v' not in (x.name, y.name) else 'w')
    ratio = (
        sp.cancel(sp.powdenest(sp.expand(problem.f.subs(y, v * x)), force=True))
        if not problem.f.has(sp.Function, exp)
        else simplest(problem.f.subs(y, v * x))
    )
    if ratio.has(x):
        ratio = without_bars(sp.simplify(ratio.subs(x, sp.Dummy('p', positive=True))))
        if ratio.free_symbols - {v} - problem.f.free_symbols:
            return None
    found = Solutions(technique='Ecuación homogénea', constants=(C,))
    spread = sp.apart(ratio, v) if ratio.is_rational_function(v) else ratio
    found.add(
        f'Escribir con {y}/{x}',
        f"{L(y)}' = {L(spread.subs(v, y / x))}",
        f'El lado derecho depende solo del cociente {y}/{x}: la ecuación es homogénea.',
    )
    found.add(
        f'Cambio {y} = {v}·{x}',
        f"{L(v)} + {L(x)} {L(v)}' = {L(spread)}",
        f'{v} también depende de {x}, así que {y}′ = {v} + {x}·{v}′.',
    )
    speed = sp.factor(sp.together(ratio - v))
    if speed == 0:
        found.explicit = [C * x]
        return found.add(f'Despejar {y}', said(found, y), f'{v}′ = 0: el cociente {y}/{x} es constante.')
    found.add(
        'Separar variables',
        f'{_differential(simplest(1 / speed), v)} = {_differential(1 / x, x)}',
        f'Las {v} sueltas se reúnen a la izquierda.',
    )
    left, right = primitive(simplest(1 / speed), v), log(Abs(x))
    found.add('Integrar los dos lados', equal(L(left), f'{L(right)} + C'))
    lost = [root * x for root in zeros_of(speed, v)]
    power = _from_power(left, right, x, v)
    logs = _from_logarithms(left, right, x, v)
    if logs is not None and not logs[0].has(Abs):
        found.explicit = [simplest(sp.expand(x * logs[0])) if logs[0].is_Add else sp.factor_terms(x * logs[0])]
        found.singular = [value for value in lost if not _gives(y - found.explicit[0], value, y, x)]
        return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}, y C reúne las constantes.')
    closed = _level_curve(left, x, y, v)
    if logs is None and closed is not None:
        found.implicit = (closed, C)
        return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}. Al quitar el logaritmo, C reúne ±e^C.')
    if power is not None and power[2] is not None:
        inside, exponent = power[2].as_base_exp()
        if inside == v:
            found.implicit = (y**exponent, x**exponent * sp.factor_terms(power[0]))
            found.singular = [value for value in lost if not _gives(found.implicit[0] - found.implicit[1], value, y, x)]
            return found.add(
                'Deshacer el cambio',
                said(found, y),
                f'Se deja {spoken(y**exponent)}: al despejar habría que elegir un signo.',
            )
    if power is not None and power[2] is None:
        found.explicit = [sp.factor_terms(x * power[0])]
        found.singular = [value for value in lost if not _gives(y - found.explicit[0], value, y, x)]
        return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}.')
    found.implicit = (left.subs(v, y / x), right + C)
    found.singular = lost
    return found.add('Deshacer el cambio', said(found, y), f'{v} = {y}/{x}. {_why_implicit(found.implicit[0], y)}')


def _level_curve(left, x, y, v):
    """k·ln|u(v)| = ln|x| + C as u(y/x)·x^(−1/k) = C, when that is a polynomial."""
    factor, rest = left.as_independent(v, as_Add=False)
    if not isinstance(rest, log) or not factor.is_number:
        return None
    curve = sp.expand(without_bars(rest.args[0]).subs(v, y / x) * x ** (-1 / factor))
    if not curve.is_polynomial(x, y):
        return None
    return -curve if curve.could_extract_minus_sign() else curve


def line_parts(problem):
    """a, b and F(u) of y′ = F(a·x + b·y), or None."""
    x, y, f = problem.x, problem.y, problem.f
    if not (f.has(x) and f.has(y)):
        return None
    slopes = sp.cancel(sp.diff(f, x) / sp.diff(f, y))
    if slopes.has(x, y):
        if not same_value(slopes, slopes.subs({x: x + 1, y: 2 * y}, simultaneous=True)):
            return None
        slopes = within(PATIENCE, lambda: sp.simplify(slopes), x)
        if slopes.has(x, y):
            return None
    a, b = sp.fraction(slopes)
    inner = within(PATIENCE, lambda: sp.simplify(f.subs(y, (sym('u') - a * x) / b)), x)
    return None if inner.has(x) else (a, b, inner)


def of_a_line(problem):
    x, y, u = problem.x, problem.y, sym('u')
    parts = line_parts(problem)
    if parts is None:
        return None
    a, b, inner = parts
    line = a * x + b * y
    found = Solutions(technique='Cambio de variable', constants=(C,))
    speed = simplest(sp.expand(a + b * inner))
    found.add(
        f'Cambio u = {spoken(line)}',
        f"u' = {L(a) + ' + ' if a != 0 else ''}{L(b) + ' ' if b != 1 else ''}{L(y)}' = {L(speed)}",
        f'El lado derecho depende solo de {spoken(line)}.',
    )
    constants = zeros_of(speed, u)
    found.add('Separar variables', f'{_differential(1 / speed, u)} = d{L(x)}')
    left = primitive(simplest(1 / speed), u)
    found.add('Integrar los dos lados', equal(L(left), f'{L(x)} + C'))
    back = next(
        (
            result
            for way in (_from_logarithms, _from_power, _from_inverse)
            if (result := way(left, x, x, u)) is not None
        ),
        None,
    )
    lost = [sp.expand((root - a * x) / b) for root in constants]
    if back is not None and back[2] is None:
        found.explicit = [sp.expand((back[0] - a * x) / b)]
        found.singular = [value for value in lost if not _gives(y - found.explicit[0], value, y, x)]
    else:
        found.implicit = (left.subs(u, line), x + C)
        found.singular = lost
    return found.add('Deshacer el cambio', said(found, y))


METHODS = (only_x, separable, linear, homogeneous, bernoulli, exact, with_factor, of_a_line)
