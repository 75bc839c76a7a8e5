"""One equation with one unknown, solved by the first method of school that fits it.

What the unknown stands in decides: `kernels` are the largest parts that no sum, product or whole power takes apart.
x² + 3x has the kernel x; ln x + 2 = 0 has ln x; √(x + 7) = x − 5 has x and √(x + 7).
"""

import math
from dataclasses import dataclass
from typing import Callable

import sympy as sp
from sympy import Abs, Add, Dummy, Integer, Mul, Pow, Rational, S, exp, log

from tv_approximate import MOST_SHOWN, approximate_way, real_zeros
from tv_board import equal, rows
from tv_core import UserError, parse, same_value, simplest, spoken, to_latex as L, value_at
from tv_polynomials import polynomial_way
from tv_solutions import OR, Unknown, Way, bracketed, either, equation, in_order, listed, plain, statement, united
from tv_substitution import FACTORS_WHY, each_factor, letter_for, through
from tv_trig_equations import TRIGONOMETRIC, trigonometric_way

MOST_SQUARINGS = 4


@dataclass(frozen=True)
class Rule:
    """A method: the kernels it can deal with, and the way it finds (None when it does not fit after all)."""

    fits: Callable
    way: Callable


def solve_equation(left, right, unknown, brackets=False, brief=False, depth=0):
    """The way from left = right to its solutions. Every root found is put back into the equation."""
    x = unknown.symbol
    if depth == 0 and same_value(left, right) and sp.simplify(left - right) == 0 and not (left.is_polynomial(x) and right.is_polynomial(x)):
        return _identity(left, right, unknown)
    if depth > 6:
        return _by_numbers(left, right, unknown)
    found = kernels(left, x) | kernels(right, x)
    if found <= {x} and (left - right).is_polynomial(x):
        way = polynomial_way(left, right, unknown, brackets, brief)
        return way if way is not None else _by_numbers(left, right, unknown)
    for rule in RULES:
        if rule.fits(found, left, right, x):
            way = rule.way(left, right, unknown, depth)
            if way is not None:
                return way if depth else _checked(way, left, right, unknown)
    return _by_numbers(left, right, unknown)


def _identity(left, right, unknown):
    way = Way(always=rf'{L(unknown.symbol)}\in {unknown.numbers}')
    poles = [factor for side in (left, right) for factor in sp.denom(sp.together(side)).free_symbols] or (left - right).has(*TRIGONOMETRIC[2:], log)
    if poles:
        way.warnings.append('Se cumple donde los dos lados están definidos.')
    return way.add('Identidad', statement(way, unknown), 'Los dos lados son la misma función, escrita de dos maneras.')


def kernels(expression, x):
    if not expression.has(x):
        return set()
    if expression.is_Add or expression.is_Mul:
        return set().union(*(kernels(part, x) for part in expression.args))
    if expression.is_Pow and expression.exp.is_Integer:
        return kernels(expression.base, x)
    return {expression}


def satisfies(left, right, unknown, root):
    """Whether a root fulfils the equation, in the real reading; with letters, at sample values."""
    x, n = unknown.symbol, unknown.n
    letters = sorted((left.free_symbols | right.free_symbols | root.free_symbols) - {x, n}, key=str)
    outcomes = set()
    for count in (0, 1, -2, 7) if root.has(n) else (0,):
        for first in (1.37, 4.1, 0.23) if letters else (0,):
            values = {letter: first + 0.61 * at for at, letter in enumerate(letters)}
            value = value_at(root, {**values, n: count})
            if value is None or (isinstance(value, complex) and not unknown.complex):
                if not letters:
                    return False
                continue
            outcomes.add(_holds_at(left, right, {**values, x: value}, unknown))
    return True if not outcomes and letters else outcomes == {True}


def _holds_at(left, right, values, unknown):
    a, b = value_at(left, values), value_at(right, values)
    if a is None or b is None or abs(a - b) > 1e-7 * max(1, abs(a), abs(b)):
        return False
    return unknown.complex or all(_is_defined(side, values) for side in (left, right))


def _is_defined(expression, values):
    """No logarithm and no even root of a negative number, even where their imaginary parts cancel."""
    for part in expression.atoms(log, Pow):
        inside = part.args[0]
        if inside.is_number:
            continue
        if isinstance(part, log) or (part.exp.is_Rational and part.exp.q % 2 == 0):
            value = value_at(inside, values)
            if value is None or isinstance(value, complex) or value < -1e-9 or (isinstance(part, log) and value <= 0):
                return False
    return True


def discard(way, unknown, false, why):
    """Takes false solutions out, with the step that says so."""
    if not false:
        return way
    way.roots = [root for root in way.roots if root not in false]
    titles = listed([f'{unknown.symbol} = {spoken(root)}' for root in false])
    return way.add(f'Descartar {titles}' if len(titles) < 22 else 'Descartar soluciones', statement(way, unknown), why)


def _checked(way, left, right, unknown):
    """Nothing wrong leaves here in silence."""
    false = [root for root in way.roots if not satisfies(left, right, unknown, root)]
    if not false:
        return way
    way.warnings.append('Al comprobar en la ecuación, alguna solución no se cumple y se ha quitado.')
    return discard(way, unknown, false, 'Al sustituir en la ecuación original, no se cumple.')


# --- a product that is 0 -----------------------------------------------------------------------------------------


def _factors_of(left, right, x):
    """The factors with x of an equation that can be written as product = 0."""
    whole = left if right == 0 else left - right
    if not whole.is_Mul and right == 0 and whole.is_Pow and whole.exp.is_positive:
        whole = Mul(whole.base, evaluate=False)
    whole = whole if whole.is_Mul else sp.factor(whole)
    if not whole.is_Mul and not (whole.is_Pow and whole.exp.is_Integer and whole.exp > 0):
        return []
    found = []
    for factor in Mul.make_args(whole):
        base, power = factor.as_base_exp()
        if factor.has(x) and not (base.is_number and base.is_positive) and not (power.is_number and power < 0):
            found.append(base if power.is_number and power > 0 else factor)
    return list(dict.fromkeys(found))


def _is_product(found, left, right, x):
    if found <= {x}:
        return False
    whole = left if right == 0 else left - right
    if whole.is_Mul and right == 0:
        return len([factor for factor in whole.args if factor.has(x)]) > 1
    return len(found) > 1 and not any(isinstance(kernel, Abs) for kernel in found) and len(_factors_of(left, right, x)) > 1 or (
        x in found and len(found) > 1 and len(_factors_of(left, right, x)) == 1 and sp.factor(left - right).is_Mul)


def _product_way(left, right, unknown, depth):
    x = unknown.symbol
    way = Way()
    factors = _factors_of(left, right, x)
    if not (right == 0 and left.is_Mul):
        factored = sp.factor(left - right)
        if not factored.is_Mul or kernels(factored, x) <= {x}:
            return None
        if right != 0 or sp.expand(left) == left:
            way.add('Factorizar', equation(factored), 'Se pasa todo a un lado y se saca factor común. No se divide entre la incógnita: se perdería una solución.')
    written = left if right == 0 and left.is_Mul else sp.factor(left - right)
    never = [factor for factor in Mul.make_args(written) if factor.has(x) and factor.as_base_exp()[0].is_positive]
    each_factor(way, factors, unknown, solve_equation, depth, FACTORS_WHY[:-1] + f', y {spoken(never[0])} nunca es 0.' if never else FACTORS_WHY)
    false = [root for root in way.roots if not satisfies(left, right, unknown, root)]
    return discard(way, unknown, false, 'Ahí la ecuación original no está definida.')


# --- fractions -----------------------------------------------------------------------------------------------------


def _rational_way(left, right, unknown, depth):
    x = unknown.symbol
    terms = [[(term, *sp.fraction(sp.together(term))) for term in Add.make_args(side)] for side in (left, right)]
    common = S.One
    for _, _, below in terms[0] + terms[1]:
        common = sp.lcm(common, below)
    poles = solve_equation(sp.Poly(common, x).as_expr(), S.Zero, unknown, depth=depth + 1).roots if common.has(x) else []
    way = Way()
    if poles:
        way.add('Valores excluidos', r',\quad '.join(rf'{L(x)}\ne {L(pole)}' for pole in in_order(poles)),
                'Anulan algún denominador, y no se puede dividir entre 0.')
    cleared = []
    for side in terms:
        pieces = []
        for _, above, below in side:
            rest = sp.factor(sp.cancel(common / below))
            whole = above * rest
            pieces.append(Mul(*Mul.make_args(above), *Mul.make_args(rest), evaluate=False) if whole.has(Add) and 1 not in (above, rest) and whole != 0 else whole)
        cleared.append(pieces)
    written = [_joined(pieces) for pieces in cleared]
    way.add('Quitar denominadores', equal(*written), f'Se multiplica todo por {spoken(sp.factor(common))}, que no es 0.'
            if len(spoken(sp.factor(common))) < 40 else 'Se multiplica todo por el denominador común, que no es 0.')
    flat = [sp.expand(Add(*pieces)) for pieces in cleared]
    way.follow(solve_equation(flat[0], flat[1], unknown, brief=True, depth=depth + 1))
    if way.always and poles:
        way.always = r',\quad '.join(rf'{L(x)}\ne {L(pole)}' for pole in in_order(poles))
        return way.add('Quitar los valores excluidos', way.always)
    false = [root for root in way.roots if any(_same(root, pole) for pole in poles)]
    which = 'estaba excluido' if len(false) == 1 else 'estaban excluidos'
    return discard(way, unknown, false, f'{listed(false) if false else ""} {which}: la ecuación original no tiene sentido ahí.')


def _joined(pieces):
    text = ''
    for piece in pieces:
        written = L(piece)
        text += written if not text else f' {written}' if written.startswith('-') else f' + {written}'
    return text


def _same(a, b):
    return a == b or same_value(a, b, 1e-12) is True


# --- absolute values -----------------------------------------------------------------------------------------------


def _absolute_way(left, right, unknown, depth):
    x = unknown.symbol
    whole = sp.expand(left - right)
    bars = sorted((kernel for kernel in kernels(whole, x) if isinstance(kernel, Abs)), key=lambda kernel: kernel.sort_key())
    way = Way()
    if bars == [Abs(x)] and whole.has(x**2):
        t = letter_for(unknown)
        inner = whole.subs(bars[0], t).replace(lambda part: part.is_Pow and part.base == x and part.exp % 2 == 0, lambda part: t**part.exp)
        if not inner.has(x):
            way.add('Cambio de variable', rf'{L(t)} = |{L(x)}|,\quad {L(x**2)} = {L(t**2)}', 'Un número y su valor absoluto tienen el mismo cuadrado.')
            return through(way, bars[0], t, inner, unknown, solve_equation, depth, 'Un valor absoluto nunca es negativo.')
    if len(bars) == 1:
        factor, rest = whole.coeff(bars[0], 1), whole.coeff(bars[0], 0)
        if factor.is_number and sp.expand(factor * bars[0] + rest - whole) == 0:
            return _one_absolute(way, bars[0], sp.expand(-rest / factor), left, right, unknown, depth)
    if len(bars) == 2 and sp.expand(whole - bars[0] + bars[1]) == 0 or sp.expand(whole + bars[0] - bars[1]) == 0:
        return _two_cases(way, bars[0].args[0], bars[1].args[0], unknown, depth)
    if all(bar.args[0].is_polynomial(x) for bar in bars):
        return _by_intervals(way, whole, bars, unknown, depth)
    return None


def _one_absolute(way, bar, value, left, right, unknown, depth):
    x = unknown.symbol
    if (left, right) != (bar, value):
        way.add('Despejar el valor absoluto', equation(bar, value))
    if value.is_negative:
        return way.add('Conclusión', statement(way, unknown), 'Un valor absoluto nunca es negativo.')
    if value == 0:
        way.add('Anular lo de dentro', equation(bar.args[0]), 'Solo el 0 tiene valor absoluto 0.')
        return way.follow(solve_equation(bar.args[0], S.Zero, unknown, brief=True, depth=depth + 1))
    if value.has(x):
        bound = _linear_bound(value, x)
        way.add('Condición', rf'{L(value)}\ge 0' + (rf' \;\Rightarrow\; {bound}' if bound and bound != rf'{L(value)}\ge 0' else ''),
                'Un valor absoluto nunca es negativo.')
    _two_cases(way, bar.args[0], value, unknown, depth)
    false = [root for root in way.roots if value.has(x) and not satisfies(left, right, unknown, root)]
    return discard(way, unknown, false, f'No cumple {spoken(value)} ≥ 0.')


def _linear_bound(value, x):
    """2x ≥ 0 as x ≥ 0."""
    if not value.is_polynomial(x) or sp.degree(value, x) != 1 or value.free_symbols != {x}:
        return None
    slope, start = value.coeff(x, 1), value.coeff(x, 0)
    sign = r'\ge' if slope > 0 else r'\le'
    return rf'{L(x)}{sign} {L(-start / slope)}'


def _two_cases(way, inside, value, unknown, depth):
    x = unknown.symbol
    cases = [(inside, value), (inside, sp.expand(-value))]
    if inside == x and not value.has(x):
        way.roots = [value, -value]
        return way.add('Separar en dos casos', statement(way, unknown), 'Dos números opuestos tienen el mismo valor absoluto.')
    way.add('Separar en dos casos', rows(equation(*cases[0]) + r'\quad\text{o}', equation(*cases[1])),
            'Dos números con el mismo valor absoluto son iguales u opuestos.')
    found = [solve_equation(*case, unknown, brief=True, depth=depth + 1) for case in cases]
    way.roots = united(*(inner.roots for inner in found))
    way.always = next((inner.always for inner in found if inner.always), '')
    for inner in found:
        way.warnings += inner.warnings
    return way.add('Resolver cada caso', statement(way, unknown))


def _by_intervals(way, whole, bars, unknown, depth):
    """Takes the bars away between one change of sign and the next."""
    x = unknown.symbol
    turns = set()
    for bar in bars:
        turns.update(solve_equation(bar.args[0], S.Zero, Unknown(x), depth=depth + 1).roots)
    if not all(turn.is_number for turn in turns) or not turns:
        return None
    turns = in_order(turns)
    way.add('Cambios de signo', r',\quad '.join(equation(x, turn) for turn in turns), 'Ahí se anula lo que hay dentro de cada valor absoluto.')
    lines = []
    for low, high in zip([None, *turns], [*turns, None]):
        inside = high - 1 if low is None else low + 1 if high is None else (low + high) / 2
        plain = whole
        for bar in bars:
            plain = plain.subs(bar, bar.args[0] if bar.args[0].subs(x, inside) > 0 else -bar.args[0])
        plain = sp.expand(plain)
        where = rf'{L(x)} < {L(high)}' if low is None else rf'{L(x)}\ge {L(low)}' if high is None else rf'{L(low)}\le {L(x)} < {L(high)}'
        inner = solve_equation(plain, S.Zero, unknown, brief=True, depth=depth + 1)
        if inner.always:
            way.warnings.append(f'También la cumple todo el tramo entre {spoken(low) if low is not None else "−∞"} y {spoken(high) if high is not None else "∞"}.')
        fitting = [root for root in inner.roots if (low is None or root >= low) and (high is None or root < high)]
        way.roots += [root for root in fitting if root not in way.roots]
        result = either(x, fitting) if fitting and r'\begin' not in either(x, fitting) else r'\text{ninguna}' if not fitting else ''
        always = '0 = 0' if plain == 0 else rf'{L(plain)} \ne 0'
        lines.append(rf'{where}:\quad {equation(plain)} \;\Rightarrow\; {result}' if plain.has(x) else rf'{where}:\quad {always}')
    way.add('Resolver por tramos', rows(*lines), 'En cada tramo se quitan las barras con el signo que toca, y solo valen las soluciones de ese tramo.')
    return way.add('Reunir las soluciones', statement(way, unknown))


# --- roots ---------------------------------------------------------------------------------------------------------


def _radical_way(left, right, unknown, depth):
    x = unknown.symbol
    if depth > MOST_SQUARINGS:
        return None
    whole = sp.expand(left - right)
    roots = sorted((kernel for kernel in kernels(whole, x) if kernel != x), key=lambda kernel: (-kernel.count_ops(), kernel.sort_key()))
    if any(kernel.exp < 0 for kernel in roots):
        above, below = sp.fraction(sp.together(whole))
        if below.has(x):
            way = Way().add('Quitar denominadores', equation(sp.expand(above)), 'Se multiplica por el denominador, que no puede ser 0.')
            way.follow(solve_equation(sp.expand(above), S.Zero, unknown, brief=True, depth=depth + 1))
            return _without_false(way, left, right, unknown, depth) if depth == 0 else way
    chosen = left if left in roots else right if right in roots else roots[0]
    index = chosen.exp.q
    factor, rest = whole.coeff(chosen, 1), whole.coeff(chosen, 0)
    if sp.expand(factor * chosen + rest - whole) != 0 or factor.has(*(other for other in roots if other != chosen)):
        return None
    if factor.is_number and not any(term.as_coeff_Mul()[0].q > 1 for term in Add.make_args(sp.expand(rest / factor)) if term.as_coeff_Mul()[0].is_Rational):
        rest, factor = sp.expand(-rest / factor), S.One
    elif factor.could_extract_minus_sign():
        factor = -factor
    else:
        rest = -rest
    way = Way()
    if {left, right} != {factor * chosen, rest}:
        way.add('Aislar la raíz', equation(factor * chosen, rest))
    if rest.is_negative and index % 2 == 0 and factor.is_positive:
        return way.add('Conclusión', statement(way, unknown), 'Una raíz de índice par nunca es negativa.')
    raised = factor**index * Pow(chosen.base, chosen.exp.p)
    squared = Pow(rest, index)
    title = {2: 'Elevar al cuadrado', 3: 'Elevar al cubo'}.get(index, f'Elevar a {index}')
    way.add(title, equal(L(raised), L(squared)), 'Quita la raíz, pero puede añadir soluciones falsas. Habrá que comprobar.' if index % 2 == 0 else
            'Quita la raíz sin añadir soluciones: cada número tiene un solo cubo.' if index == 3 else 'Quita la raíz.')
    way.follow(solve_equation(sp.expand(raised), sp.expand(squared), unknown, brief=True, depth=depth + 1))
    can_lie = any(kernel.exp.q % 2 == 0 for kernel in roots)
    return _without_false(way, left, right, unknown, depth) if depth == 0 and can_lie else way


def _without_false(way, left, right, unknown, depth):
    """Puts every root back into the equation as it was, and shows what comes out."""
    if not way.roots or any(root.free_symbols for root in way.roots):
        return way
    x, lines, false = unknown.symbol, [], []
    for root in way.roots:
        holds = satisfies(left, right, unknown, root)
        if not holds:
            false.append(root)
        sign = '=' if holds else r'\ne'
        lines.append(rf'{equation(x, root)}:\quad {_side_at(left, x, root)} {sign} {_side_at(right, x, root)}')
    way.add('Comprobar', rows(*lines), 'Se sustituye en la ecuación original, la que tiene la raíz.')
    if false:
        return discard(way, unknown, false, 'Al sustituir, los dos lados no coinciden.')
    return way.add('Solución' if len(way.roots) == 1 else 'Soluciones', statement(way, unknown))


def _side_at(side, x, root):
    if root.has(sp.Float):
        return L(side.subs(x, root).evalf(6))
    value = side.subs(x, root)
    value = sp.sqrtdenest(sp.expand(value)) if value.is_number else value
    if side.is_Pow and side.exp == S.Half and value.is_Rational:
        return rf'\sqrt{{{L(sp.expand(side.base.subs(x, root)))}}} = {L(value)}'
    return L(value)


# --- logarithms ----------------------------------------------------------------------------------------------------


def _logarithm_way(left, right, unknown, depth):
    x = unknown.symbol
    whole = sp.expand(_plain_bases(left - right))
    bases = {below.args[0] for term in Add.make_args(whole) if term.has(x) for below in _log_divisors(term)}
    base = bases.pop() if len(bases) == 1 else S.Exp1
    terms, constant = {}, S.Zero
    for term in Add.make_args(sp.expand(whole * (log(base) if base != S.Exp1 else 1))):
        if not term.has(x):
            constant -= term
            continue
        factor, rest = term.as_independent(x)
        if not isinstance(rest, log) or not factor.is_Rational:
            return None
        terms[rest.args[0]] = terms.get(rest.args[0], 0) + factor
    terms = [(factor, inside) for inside, factor in terms.items() if factor != 0]
    scale = math.lcm(*(int(factor.q) for factor, _ in terms)) if len(terms) > 1 else 1 / terms[0][0] if terms else 1
    terms = [(factor * scale, inside) for factor, inside in terms]
    constant = sp.expand(constant * scale)
    way = Way()
    write = (lambda value: L(log(value))) if base == S.Exp1 else (lambda value: rf'\log_{{{L(base)}}}' + (
        f' {L(value)}' if value.is_Symbol or value.is_Integer else rf'\left({L(value)}\right)'))
    inside = list(dict.fromkeys(argument for _, argument in terms))
    if not unknown.complex:
        conditions = r',\quad '.join(f'{L(argument)} > 0' for argument in inside)
        bound = _shared_bound(inside, x)
        way.add('Dominio', conditions + (rf' \;\Rightarrow\; {bound}' if bound and bound != conditions else ''),
                'Solo los números positivos tienen logaritmo real.')
    above = Mul(*(argument**factor for factor, argument in terms if factor > 0))
    below = Mul(*(argument**-factor for factor, argument in terms if factor < 0))
    number, logs = S.Zero, S.One
    for term in Add.make_args(constant):
        factor, rest = term.as_coeff_Mul()
        if isinstance(rest, log) and factor.is_Rational and base == S.Exp1:
            logs *= rest.args[0] ** factor
        else:
            number += term
    number = sp.simplify(number / log(base)) if base != S.Exp1 else number
    if number == 0:
        target = below * logs
        if above == 1:
            above, target = target, above
        said = equal(write(above), write(target) if target != 1 else '0')
        if said != equal(L(left), L(right)):
            way.add('Reunir los logaritmos', said, _gathering(terms))
        way.add('Igualar los argumentos', equation(above, target), 'El logaritmo no toma dos veces el mismo valor.')
        way.follow(solve_equation(above, target, unknown, brief=True, depth=depth + 1))
    else:
        if above == 1:
            above, below, number = below, above, -number
        joined = above / below / logs
        said = equal(write(joined), L(number))
        if len(terms) > 1 or said != equal(write(terms[0][1]), L(right)) or not isinstance(left, (log, Mul)):
            way.add('Reunir los logaritmos' if len(terms) > 1 else 'Despejar el logaritmo', said, _gathering(terms) if len(terms) > 1 else None)
        target = sp.simplify(Pow(base, number)) if base != S.Exp1 else exp(number)
        way.add('Pasar a exponencial', equation(joined, target), f'El logaritmo es el exponente al que se eleva {"e" if base == S.Exp1 else spoken(base)}.')
        if joined != x:
            way.follow(solve_equation(joined, target, unknown, brief=True, depth=depth + 1))
        else:
            way.roots = [target]
    if way.always and not unknown.complex:
        way.always = bound or conditions
        return way.add('Solución', way.always, 'Los dos lados coinciden donde hay logaritmos.')
    false = [root for root in way.roots if not satisfies(left, right, unknown, root)]
    return discard(way, unknown, false, f'No cumple {plain(bound)}.' if not unknown.complex and bound else 'Daría el logaritmo de un número que no es positivo.')


def _gathering(terms):
    if any(abs(factor) != 1 for factor, _ in terms):
        return 'Un número que multiplica pasa a exponente; sumas y restas pasan a productos y cocientes.'
    if any(factor < 0 for factor, _ in terms):
        return 'Una resta de logaritmos es el logaritmo del cociente.'
    return 'Una suma de logaritmos es el logaritmo del producto.'


def _plain_bases(expression):
    """log 8 as 3·log 2, so that logarithms in bases 2 and 8 can be joined."""
    def smaller(value):
        found = sp.perfect_power(value) if value.is_Integer and value > 1 else False
        return found[1] * log(found[0]) if found else log(value)

    return expression.replace(lambda part: isinstance(part, log) and part.args[0].is_Integer, lambda part: smaller(part.args[0]))


def _log_divisors(term):
    return [factor.base for factor in Mul.make_args(term) if factor.is_Pow and factor.exp == -1 and isinstance(factor.base, log)]


def _shared_bound(positives, x):
    """x > 3 for x > 0 and x − 3 > 0; None when they are not all of first degree."""
    low, high = -S.Infinity, S.Infinity
    for value in positives:
        if not value.is_polynomial(x) or sp.degree(value, x) != 1 or value.free_symbols != {x}:
            return None
        slope = value.coeff(x, 1)
        edge = -value.coeff(x, 0) / slope
        low, high = (max(low, edge), high) if slope > 0 else (low, min(high, edge))
    if low.is_infinite:
        return f'{L(x)} < {L(high)}'
    return f'{L(x)} > {L(low)}' if high.is_infinite else f'{L(low)} < {L(x)} < {L(high)}'


# --- exponentials --------------------------------------------------------------------------------------------------


def _exponential_way(left, right, unknown, depth):
    x = unknown.symbol
    whole = sp.expand(left - right, power_exp=False, power_base=False)
    powers = [kernel for kernel in kernels(whole, x)]
    terms = {}
    for term in Add.make_args(whole):
        factor = Mul(*(part for part in Mul.make_args(term) if not part.has(x)))
        terms[term / factor] = terms.get(term / factor, 0) + factor
    constant = terms.pop(S.One, S.Zero)
    merged = {}
    for power, factor in terms.items():
        start, rest = power.as_independent(x)
        merged[rest] = merged.get(rest, 0) + factor * start
    if len(merged) == 1 < len(terms):
        terms = merged
    if len(terms) == 1 and next(iter(terms)) in powers:
        power, factor = next(iter(terms.items()))
        return _one_power(power, simplest(-constant / factor), left, right, unknown, depth)
    if len(terms) == 2 and constant == 0 and all(term in powers for term in terms):
        way = _two_powers(terms, left, right, unknown, depth)
        if way is not None:
            return way
    return _in_a_kernel_power(whole, powers, unknown, depth)


def _one_power(power, value, left, right, unknown, depth):
    x = unknown.symbol
    base, exponent = power.as_base_exp()
    way = Way()
    if (left, right) != (power, value):
        way.add('Despejar la potencia', equation(power, value))
    if unknown.complex:
        turn = 2 * sp.pi * S.ImaginaryUnit * unknown.n
        if value == 0:
            return way.add('Conclusión', statement(way, unknown), 'Una exponencial nunca es 0, tampoco en ℂ.')
        first = log(sp.Abs(value)) + S.ImaginaryUnit * sp.arg(value) if value.is_number else log(value)
        target = sp.expand((sp.expand_log(first) + turn) / log(base))
        way.add('Tomar logaritmos', equation(exponent, target), 'En ℂ el logaritmo tiene infinitos valores: se repite cada 2πi.')
        return way.follow(solve_equation(exponent, target, unknown, brief=True, depth=depth + 1)) if exponent != x else _ending(way, [target], unknown)
    if value.is_number and not value.is_positive:
        return way.add('Conclusión', statement(way, unknown), f'Una potencia de base {spoken(base)} es siempre positiva.')
    target, root = _as_power_of(value, base)
    if target is not None:
        root_base, times = root
        exponents = sp.expand(times * exponent)
        base_name = spoken(root_base) if root_base.is_Integer or root_base == S.Exp1 else f'({spoken(root_base)})'
        base_name = 'e' if root_base == S.Exp1 else base_name
        why = f'{spoken(value)} = {base_name}{_raised(target * times)}, y con la misma base los exponentes coinciden.'
        way.add('Igualar exponentes', equation(exponents, target * times), why)
        if exponents == x:
            return _ending(way, [target * times], unknown)
        return way.follow(solve_equation(exponents, target * times, unknown, brief=True, depth=depth + 1))
    target = simplest(log(value) / log(base))
    way.add('Tomar logaritmos', equation(exponent, target), f'El logaritmo natural baja el exponente. {_log_note(base)}'.strip())
    if exponent == x:
        return _ending(way, [target], unknown)
    return way.follow(solve_equation(exponent, target, unknown, brief=True, depth=depth + 1))


def _log_note(base):
    return 'Se divide entre ' + spoken(log(base)) + '.' if base != S.Exp1 else ''


def _raised(power):
    return str(power).translate(str.maketrans('-0123456789', '⁻⁰¹²³⁴⁵⁶⁷⁸⁹')) if power.is_Integer else f'^({spoken(power)})'


def _ending(way, roots, unknown):
    way.roots = roots
    return way


def _as_power_of(value, base):
    """The exponent q with base^q = value, and the base written as a power of the smallest one: (root, times)."""
    if base == S.Exp1:
        exponent = value.as_base_exp()[1] if value.as_base_exp()[0] == S.Exp1 else S.Zero if value == 1 else None
        return exponent, (base, S.One)
    if not (base.is_Rational and base > 0):
        return (S.Zero if value == 1 else S.One if value == base else None), (base, S.One)
    root, times = _smallest_base(base)
    if value == 1:
        return S.Zero, (base, S.One)
    inner, outer = value.as_base_exp()
    if not (inner.is_Rational and inner > 0 and outer.is_Rational):
        return None, None
    other, count = _smallest_base(inner)
    if other != root:
        return None, None
    return count * outer / times, (root, times)


def _smallest_base(value):
    """8 is 2³, 4/9 is (3/2)⁻²: the base above 1 that is no power itself, and the exponent."""
    primes = sp.factorint(value.p)
    for prime, times in sp.factorint(value.q).items():
        primes[prime] = -times
    primes.pop(1, None)
    if not primes:
        return S.One, S.One
    shared = Integer(math.gcd(*(int(times) for times in primes.values())))
    root = Mul(*(Rational(prime) ** (times / shared) for prime, times in primes.items()))
    return (root, shared) if root > 1 else (1 / root, -shared)


def _two_powers(terms, left, right, unknown, depth):
    """a·bᶠ = c·dᵍ: one base when there is one, logarithms otherwise."""
    (first, a), (second, c) = terms.items()
    ratio = simplest(-c / a)
    if ratio.is_number and ratio.is_negative:
        return Way().add('Conclusión', statement(Way(), unknown), 'La suma de dos potencias positivas no puede ser 0.')
    (b, f), (d, g) = first.as_base_exp(), second.as_base_exp()
    way = Way()
    if {left, right} != {first, second}:
        way.add('Despejar', equation(first, ratio * second))
    same = b == d
    if not same and b.is_Rational and d.is_Rational and b > 0 and d > 0:
        (root, times), (other, count) = _smallest_base(b), _smallest_base(d)
        if root == other:
            b, same, f, g = root, True, sp.expand(times * f), sp.expand(count * g)
            way.add('Escribir con la misma base', equal(f'{L(root)}^{{{L(f)}}}', (L(ratio) + r' \cdot ' if ratio != 1 else '') + f'{L(root)}^{{{L(g)}}}'))
    if same:
        extra, _ = _as_power_of(ratio, b)
        if extra is not None:
            way.add('Igualar exponentes', equation(f, sp.expand(g + extra)), 'Con la misma base, las potencias son iguales si lo son los exponentes.')
            return way.follow(solve_equation(f, sp.expand(g + extra), unknown, brief=True, depth=depth + 1))
    logs = sp.expand(f * log(b)), sp.expand(g * log(d)) + (log(ratio) if ratio != 1 else 0)
    if not (f.is_polynomial(unknown.symbol) and g.is_polynomial(unknown.symbol)):
        return None
    way.add('Tomar logaritmos', equation(*logs), 'Las bases son distintas: el logaritmo baja los exponentes.')
    return way.follow(solve_equation(*logs, unknown, brief=True, depth=depth + 1))


def _in_a_kernel_power(whole, powers, unknown, depth):
    """4ˣ − 3·2ˣ − 4 = 0 is of second degree in t = 2ˣ."""
    x = unknown.symbol
    parts = {}
    for power in powers:
        base, exponent = power.as_base_exp()
        if not exponent.is_polynomial(x) or sp.degree(exponent, x) != 1:
            return None
        slope, start = exponent.coeff(x, 1), exponent.coeff(x, 0)
        root, times = (base, S.One) if not base.is_Rational else _smallest_base(base)
        parts[power] = (root, times * slope, Pow(base, start))
    roots = {root for root, _, _ in parts.values()}
    if len(roots) > 1:
        return _homogeneous(whole, powers, unknown, depth)
    root = roots.pop()
    slopes = [slope for _, slope, _ in parts.values()]
    ratios = [slope / slopes[0] for slope in slopes]
    if not all(ratio.is_Rational for ratio in ratios):
        return None
    fine = math.lcm(*(int(ratio.q) for ratio in ratios))
    unit = slopes[0] * Rational(math.gcd(*(int(ratio * fine) for ratio in ratios)), fine)
    unit = -unit if unit.could_extract_minus_sign() else unit
    t = letter_for(unknown)
    inner = whole
    shown = []
    for power, (_, slope, start) in parts.items():
        count = slope / unit
        inner = inner.subs(power, start * t**count)
        if count != 1 or start != 1:
            shown.append(equation(power, start * t**count))
    main = Pow(root, unit * x)
    way = Way().add('Cambio de variable', rows(r',\quad '.join([f'{L(t)} = {L(main)}' + ('' if unknown.complex else ' > 0'), *shown[:2]]), *shown[2:]),
                    f'Todas son potencias de {spoken(main)}.')
    return through(way, main, t, sp.expand(inner), unknown, solve_equation, depth, f'Una potencia de {spoken(root)} es siempre positiva.')


def _homogeneous(whole, powers, unknown, depth):
    """9ˣ − 2·6ˣ + 4ˣ = 0: divided by 4ˣ, only powers of 3/2 are left."""
    x = unknown.symbol
    terms = Add.make_args(whole)
    if len(powers) != 3 or len(terms) != 3 or not all(power.as_base_exp()[1] == x and power.as_base_exp()[0].is_Rational for power in powers):
        return None
    bases = sorted(power.as_base_exp()[0] for power in powers)
    if bases[0] * bases[2] != bases[1] ** 2:
        return None
    factors = {term.as_independent(x)[1].as_base_exp()[0]: term.as_independent(x)[0] for term in terms}
    ratio = bases[1] / bases[0]
    t = letter_for(unknown)
    way = Way().add(f'Dividir entre {spoken(bases[0] ** x)}', f'{L(t)} = {L(ratio**x)} > 0', 'Nunca es 0, y deja potencias de una sola base.')
    return through(way, ratio**x, t, factors[bases[2]] * t**2 + factors[bases[1]] * t + factors[bases[0]], unknown, solve_equation, depth,
                    'Una potencia de base positiva es siempre positiva.')


# --- one function of the unknown ------------------------------------------------------------------------------------


# function → its inverse, what it can be, and how that is said
_INVERSES = {
    log: (exp, lambda value: True, ''),
    sp.asin: (sp.sin, lambda value: abs(value) <= sp.pi / 2, 'El arcoseno va de −π/2 a π/2.'),
    sp.acos: (sp.cos, lambda value: 0 <= value <= sp.pi, 'El arcocoseno va de 0 a π.'),
    sp.atan: (sp.tan, lambda value: abs(value) < sp.pi / 2, 'El arcotangente está entre −π/2 y π/2.'),
    sp.sinh: (lambda value: sp.asinh(value).rewrite(log), lambda value: True, ''),
    sp.cosh: (lambda value: sp.acosh(value).rewrite(log), lambda value: value >= 1, 'El coseno hiperbólico nunca es menor que 1.'),
    sp.tanh: (lambda value: sp.atanh(value).rewrite(log), lambda value: abs(value) < 1, 'La tangente hiperbólica está entre −1 y 1.'),
    sp.asinh: (sp.sinh, lambda value: True, ''),
    sp.acosh: (sp.cosh, lambda value: value >= 0, 'Un arcocoseno hiperbólico nunca es negativo.'),
    sp.atanh: (sp.tanh, lambda value: True, ''),
}


def _one_kernel_way(left, right, unknown, depth):
    x = unknown.symbol
    whole = sp.expand(left - right)
    kernel = next(iter(kernels(whole, x)))
    t = letter_for(unknown)
    inner = whole.subs(kernel, t)
    if inner.has(x):
        return None
    factor, rest = inner.coeff(t, 1), inner.coeff(t, 0)
    if sp.expand(factor * t + rest - inner) != 0:
        way = Way().add('Cambio de variable', equation(t, kernel), f'{x} solo aparece dentro de {spoken(kernel)}.')
        return through(way, kernel, t, inner, unknown, solve_equation, depth, f'{spoken(kernel)} no puede valer eso.')
    if kernel.func not in _INVERSES:
        return None
    back, possible, range_why = _INVERSES[kernel.func]
    value = simplest(-rest / factor)
    way = Way()
    unit = 2 * parse('asin(1)') / sp.pi if kernel.func in (sp.asin, sp.acos, sp.atan) else S.One  # an angle is shown in the request's unit
    if equation(left, right) != equation(unit * kernel, unit * value):
        way.add('Despejar la función', equation(unit * kernel, unit * value))
    if value.is_number and not unknown.complex and not possible(value):
        return way.add('Conclusión', statement(way, unknown), range_why)
    targets = [back(value)]
    if kernel.func is sp.cosh and value != 1:
        targets.append(-targets[0])
    argument = kernel.args[0]
    way.add('Función inversa', either(argument, targets), range_why or None)
    if argument == x:
        return _ending(way, targets, unknown)
    solved = [solve_equation(argument, target, unknown, brief=True, depth=depth + 1) for target in targets]
    way.roots = [root for inner in solved for root in inner.roots]
    if len(solved) == 1:
        way.steps += solved[0].steps
        return way
    return way.add(f'Despejar {x}', statement(way, unknown))


# --- nothing else fits ----------------------------------------------------------------------------------------------


def _by_numbers(left, right, unknown):
    x = unknown.symbol
    whole = left - right
    if unknown.complex or whole.free_symbols != {x}:
        raise UserError(f'No encontré la forma de despejar {x} en esta ecuación.')
    zeros = [zero for zero in real_zeros(whole, x) if _is_defined(whole, {x: zero})]
    warnings = []
    if len(zeros) > MOST_SHOWN:
        zeros = sorted(sorted(zeros, key=abs)[:MOST_SHOWN])
        warnings.append(f'Hay más soluciones: se muestran las {MOST_SHOWN} más cercanas a 0.')
    way = approximate_way(whole, unknown, zeros)
    if not zeros:
        warnings.append('Se buscó entre −1000 y 1000: fuera de ahí podría haber alguna solución.')
        way.add('Buscar cambios de signo', statement(way, unknown), 'f no se anula en ninguno de los puntos probados.')
    way.warnings += warnings
    return way


def _all(*kinds):
    return lambda found, left, right, x: any(kernel != x for kernel in found) and all(kernel == x or isinstance(kernel, kinds) for kernel in found)


def _is_radical(found, left, right, x):
    return any(kernel != x for kernel in found) and all(
        kernel == x or (kernel.is_Pow and kernel.exp.is_Rational) for kernel in found)


def _is_exponential(found, left, right, x):
    return x not in found and all(not kernel.as_base_exp()[0].has(x) and kernel.as_base_exp()[1].has(x) for kernel in found)


RULES = (
    Rule(lambda found, left, right, x: found <= {x}, _rational_way),
    Rule(lambda found, left, right, x: right == 0 and _is_product(found, left, right, x), _product_way),
    Rule(_all(Abs), _absolute_way),
    Rule(_is_radical, _radical_way),
    Rule(lambda found, left, right, x: all(isinstance(kernel, log) for kernel in found), _logarithm_way),
    Rule(_is_exponential, _exponential_way),
    Rule(lambda found, left, right, x: all(isinstance(kernel, TRIGONOMETRIC) for kernel in found),
         lambda left, right, unknown, depth: trigonometric_way(left, right, unknown, solve_equation, depth)),
    Rule(lambda found, left, right, x: len(found) == 1, _one_kernel_way),
    Rule(_is_product, _product_way),
)
