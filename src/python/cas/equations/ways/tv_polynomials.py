"""Polynomial equations: first degree, second degree, and higher ones by factoring or a change of variable."""

from math import gcd

import sympy as sp
from sympy import Add, Mul, Poly, Pow, Rational, S, sqrt

from tv_approximate import approximate_way
from tv_board import equal, rows
from tv_core import decimal, factor_latex, fresh_letter, simplest, spoken, to_latex as L
from tv_patience import within
from tv_solutions import Unknown, Way, either, equation, follows, in_order, listed, statement
from tv_substitution import FACTORS_WHY


def polynomial_way(left, right, unknown, brackets=False, brief=False):
    """Solves left = right, a polynomial equation in the unknown.

    `brackets` says that the equation was typed with parentheses that reading it has already removed.
    A `brief` way belongs to a longer derivation: it orders, factors or applies the formula in one step.
    None where letters among the coefficients leave no formula for its roots.
    """
    try:
        return _way(left, right, unknown, brackets, brief)
    except _NoFormula:
        return None


class _NoFormula(Exception):
    pass


def _way(left, right, unknown, brackets=False, brief=False):
    x = unknown.symbol
    whole = sp.expand(left - right)
    degree = sp.degree(whole, x) if whole.has(x) else 0
    if degree == 0:
        return _without_unknown(left, right, whole, unknown)
    if degree == 1:
        return _first_degree(left, right, unknown, brackets, brief)
    poly, times = _in_whole_numbers(whole, x)
    way = Way()
    if right != 0 or sp.expand(left) != left or times != 1:
        factors = [factor for factor in Mul.make_args(left) if factor.has(x)]
        if right == 0 and (len(factors) > 1 or (factors[0].is_Pow and factors[0].exp.is_Integer)):
            return _null_product(left, factors, unknown)
        if len(poly.terms()) > 2 or poly.coeff_monomial(1) == 0:
            why = (
                None
                if abs(times) == 1
                else (
                    f'Se multiplica todo por {spoken(abs(times))} y se pasa a un lado.'
                    if abs(times) > 1
                    else (f'Se divide todo entre {spoken(1 / abs(times))}.')
                )
            )
            way.add('Ordenar', equation(poly.as_expr()), why)
        elif {left, right} == {x**degree, -poly.coeff_monomial(1) / poly.LC()}:
            return _pure_power(poly, unknown, isolated=True)
    if degree == 2:
        return way.follow(_second_degree(poly, unknown, brief))
    return way.follow(_higher_degree(poly, unknown, brief))


def _multiplied_out(value):
    """c² − a² rather than −(a − c)·(a + c)."""
    plain = sp.expand(value) if value.free_symbols else value
    return plain if plain.count_ops() <= value.count_ops() else value


def square_root(value):
    """A root of a number or expression, also of a complex one: √(3 + 4i) is 2 + i."""
    if value.is_number and not value.is_real:
        real, imaginary = value.as_real_imag()
        size = simplest(sqrt(sp.expand(real**2 + imaginary**2)))
        return sp.expand(
            sqrt(sp.radsimp((size + real) / 2))
            + S.ImaginaryUnit * sp.sign(imaginary) * sqrt(sp.radsimp((size - real) / 2))
        )
    root = sqrt(sp.factor(value)) if value.free_symbols else sp.sqrtdenest(sqrt(value))
    root = root.replace(lambda part: part.is_Pow and part.exp == S.Half, lambda part: sqrt(_multiplied_out(part.base)))
    return root.replace(sp.Abs, lambda inside: inside)  # the other sign is the other solution


def _without_unknown(left, right, whole, unknown):
    x, whole = unknown.symbol, sp.simplify(whole)
    way = Way(always=rf'{L(x)}\in {unknown.numbers}' if whole == 0 else '')
    left, right = sp.expand(left), sp.expand(right)
    if whole == 0:
        way.add('Simplificar', equation(left, right), 'Los dos lados son iguales: la igualdad es cierta siempre.')
    elif not left.has(x) and not right.has(x):
        return way.add(
            'Conclusión', statement(way, unknown), f'La igualdad que queda, {spoken(left)} = {spoken(right)}, es falsa.'
        )
    else:
        left, right = (
            sp.simplify(side - side.coeff(x, 1) * x) if side.is_polynomial(x) else side for side in (left, right)
        )
        way.add('Agrupar', rf'{L(left)} \ne {L(right)}', f'Las {x} se van, y queda una igualdad falsa.')
    return way.add('Conclusión', statement(way, unknown))


def _first_degree(left, right, unknown, brackets, brief):
    x = unknown.symbol
    a = sp.factor_terms(sp.expand(left - right).coeff(x, 1))
    b = -sp.expand(left - right).coeff(x, 0)
    root = (
        sp.radsimp(b / a)
        if not (b / a).free_symbols
        else sp.expand(b / a) if a.is_number and b.has(S.ImaginaryUnit, sp.pi) else sp.factor(b / a)
    )
    slope = (left - right).diff(x)
    as_typed = (right - left).subs(x, 0) / slope
    if not slope.has(x) and 1000 * _largest_number(as_typed) < _largest_number(root):
        root = as_typed  # the powers of 1 + r = (1 + i/12)¹² stay as they are
    above, below = sp.fraction(root)
    if root.is_number and (root.has(S.ImaginaryUnit) or sp.expand(root).count_ops() < root.count_ops()):
        root = sp.expand(root)  # a + bi
    elif below.is_number and below.is_negative:
        root = sp.expand(-above) / sp.expand(-below)
    elif root.free_symbols and root.could_extract_minus_sign() and (-above).is_Mul | (-above).is_Add:
        # (3 − x)/2 rather than −(x − 3)/2, and (2x + 1)/(1 − x)
        above, below = sp.expand(above), sp.expand(below)
        is_opposite = all(term.could_extract_minus_sign() for term in Add.make_args(above))
        if is_opposite and below.is_Add:
            above, below = -above, -below
        if below.is_Add or not is_opposite:
            root = above if below == 1 else Mul(*Mul.make_args(1 / below), above, evaluate=False)
    way = Way(roots=[root])
    solution = equation(x, root)
    if brief:
        return way if (left, right) == (x, root) else way.add(f'Despejar {x}', solution)
    if a.is_number and not a.is_Rational and not right.has(x) and not (factor := sp.cancel(left / x)).has(x):
        return _divided(way, factor, right, x, root)
    flat_left, flat_right = sp.expand(left), sp.expand(right)
    if brackets or flat_left != left or flat_right != right:
        way.add('Quitar paréntesis', equation(flat_left, flat_right))
    scale = sp.ilcm(
        *(
            term.as_coeff_Mul()[0].q
            for side in (flat_left, flat_right)
            for term in Add.make_args(side)
            if term.as_coeff_Mul()[0].is_Rational
        ),
        1,
    )
    if scale > 1:
        flat_left, flat_right = sp.expand(scale * flat_left), sp.expand(scale * flat_right)
        way.add(
            'Quitar denominadores',
            equation(flat_left, flat_right),
            f'Se multiplican los dos lados por {scale}, término a término.',
        )
    a, b = sp.factor_terms(sp.expand(a * scale)), sp.expand(b * scale)
    if a.is_negative and not flat_left.has(x):
        a, b = -a, -b
    if {flat_left, flat_right} != {sp.expand(a * x), b}:
        way.add('Agrupar' if a != 1 else f'Despejar {x}', equation(a * x, b), _moved(flat_left, flat_right, a, x))
    if a.is_number and not a.is_Rational:
        return _divided(way, a, b, x, root)
    if a != 1:
        why = f'Se divide entre {spoken(a)}, que no puede ser 0.' if a.free_symbols else None
        way.add(f'Despejar {x}', solution, why)
    if not way.steps or way.steps[-1]['latex'] != solution:
        way.add(f'Despejar {x}', solution)
    return way


def _largest_number(expression):
    return max([1, *(max(abs(number.p), number.q) for number in expression.atoms(Rational))])


def _divided(way, a, b, x, root):
    """x from a·x = b, where a is a complex number or has a root: the division is the point."""
    solution = equation(x, root)
    if b == 0:
        return way.add(f'Despejar {x}', solution, 'Un producto es 0 solo si lo es algún factor.')
    inverse = sp.expand(sp.radsimp(1 / a))
    scale = sp.fraction(sp.together(a))[1]
    if scale != 1 and sp.fraction(sp.together(inverse))[1] == 1:
        # x/(1 + i) = 3, where nothing is left to divide by.
        multiplied = [rf'{factor_latex(b)} \cdot {factor_latex(inverse)}'] if b != 1 and inverse.is_Add else []
        why = f'Se multiplican los dos lados por {spoken(inverse)}.'
        return way.add(f'Despejar {x}', equal(L(x), *multiplied, L(root)), why)
    a, b = sp.expand(a * scale), sp.expand(b * scale)
    quotient = rf'\frac{{{L(b)}}}{{{L(a)}}}'
    if a.has(S.ImaginaryUnit):
        title, partner = 'Multiplicar por el conjugado', sp.conjugate(a)
        why = 'Arriba y abajo: así el denominador pasa a ser un número real.'
    else:
        title, partner = 'Racionalizar', sp.fraction(sp.radsimp(1 / a))[0]
        why = 'Se multiplica arriba y abajo para quitar la raíz del denominador.'
    top, bottom = sp.expand(b * partner), sp.expand(a * partner)
    way.add(f'Despejar {x}', rf'{L(x)} = {quotient}' if partner != 1 else solution)
    if partner == 1:
        return way
    multiplied = rf'\frac{{{factor_latex(b)} \cdot {factor_latex(partner)}}}{{{factor_latex(a)} \cdot {factor_latex(partner)}}}'
    reduced = [rf'\frac{{{L(top)}}}{{{L(bottom)}}}'] if bottom != 1 else []
    way.add(title, equal(quotient, multiplied, *reduced), why)
    return way.add('Simplificar', solution)


def _moved(left, right, a, x):
    """What was added and taken away on both sides to gather the unknown."""
    moves = []
    from_left = a == left.coeff(x, 1) - right.coeff(x, 1)
    leaving = [(right if from_left else left).coeff(x, 1) * x, (left if from_left else right).coeff(x, 0)]
    for term in leaving:
        if term == 0:
            continue
        if term.is_Add:
            return None
        negative = term.as_coeff_Mul()[0].is_negative
        moves.append(f'{"suma" if negative else "resta"} {spoken(-term if negative else term)}')
    return 'Se ' + ' y se '.join(moves) + ' en los dos lados.' if moves else None


def _in_whole_numbers(whole, x):
    """The polynomial with whole coefficients without a common factor, and what it was multiplied by."""
    poly = Poly(whole, x)
    coefficients = poly.all_coeffs()
    if not all(coefficient.is_Rational for coefficient in coefficients):
        return poly, 1
    scale = Rational(sp.ilcm(*(c.q for c in coefficients), 1))
    shared = gcd(*(int(c * scale) for c in coefficients))
    scale = scale / shared * (-1 if coefficients[0] < 0 else 1)
    return Poly([c * scale for c in coefficients], x), scale


def _second_degree(poly, unknown, brief):
    x = unknown.symbol
    a, b, c = poly.all_coeffs()
    if b == 0 and c != 0:
        return _pure_power(poly, unknown)
    if c == 0:
        roots = [S.Zero, simplest(-b / a)]
        way = Way(roots=roots if b != 0 else [S.Zero])
        if b == 0:
            return way.add(f'Despejar {x}', equation(x, S.Zero))
        way.add('Sacar factor común', f'{L(x)} {factor_latex(a * x + b)} = 0')
        return way.add('Anular cada factor', either(x, roots), FACTORS_WHY)
    discriminant = sp.expand(b**2 - 4 * a * c)
    if discriminant.free_symbols:
        discriminant = sp.factor(discriminant)
    negative = discriminant.is_negative and not unknown.complex
    root = square_root(discriminant)
    roots = _pair((-b + root) / (2 * a), (-b - root) / (2 * a))
    way = Way(roots=[] if negative else roots)
    if brief and discriminant.is_Rational and root.is_Rational:
        factored = sp.factor(poly.as_expr())
        return way.add('Factorizar', rows(equation(factored), either(x, roots)), _two_numbers(a, b, roots))
    if not brief or negative:
        if discriminant.free_symbols:
            written = [L(discriminant)]
        else:
            written = [rf'{_squared(b)} - 4 \cdot {factor_latex(a)} \cdot {factor_latex(c)}', L(discriminant)]
        way.add('Discriminante', equal(r'\Delta', *written), 'Δ = b² − 4ac. ' + _meaning(discriminant, unknown))
    if negative:
        real, imaginary = roots[0].as_real_imag()
        return way.add(
            'Conclusión',
            statement(way, unknown),
            (
                None
                if brief
                else f'La parábola no corta el eje {x}. En ℂ hay dos soluciones: {spoken(real)} ± {spoken(abs(imaginary))}·i.'
            ),
        )
    whole_root = discriminant.is_number and root != sqrt(discriminant, evaluate=False)
    above = L(-b) if b != 0 else ''
    below = L(2 * a) if a == 1 or a.free_symbols else rf'2 \cdot {factor_latex(a)}'
    formula = [L(x), rf'\frac{{{above} \pm \sqrt{{{L(discriminant)}}}}}{{{below}}}']
    if discriminant == 0:
        way.add(
            'Fórmula general',
            equal(L(x), rf'\frac{{{above}}}{{{below}}}', L(roots[0])),
            'x = (−b ± √Δ)/(2a), y √Δ es 0: los dos signos dan lo mismo.',
        )
        return way.add('Solución doble', either(x, roots)) if not brief else way
    if whole_root and not brief:
        formula.append(rf'\frac{{{above} \pm {factor_latex(root)}}}{{{L(2 * a)}}}')
    if brief:
        return way.add(
            'Fórmula general',
            (
                rows(equal(*formula), either(x, roots))
                if r'\begin' not in equal(*formula) + either(x, roots)
                else either(x, roots)
            ),
            f'{x} = (−b ± √Δ)/(2a).',
        )
    way.add(
        'Fórmula general',
        equal(*formula),
        'x = (−b ± √Δ)/(2a).'
        + (f' Como b = {spoken(b)}, −b es {spoken(-b)}.' if b.is_number and b.is_negative and not brief else ''),
    )
    return way.add('Separar los dos signos', either(x, roots))


def _squared(b):
    return f'{factor_latex(b)}^2' if b.is_Symbol or b.is_Integer else rf'\left({L(b)}\right)^2'


def _meaning(discriminant, unknown):
    if not discriminant.is_number or not discriminant.is_real:
        return 'Si es 0, las dos soluciones coinciden.'
    if discriminant == 0:
        return 'Cero: una solución doble.'
    if discriminant > 0:
        return 'Positivo: dos soluciones reales.'
    if unknown.complex:
        return 'Negativo: dos soluciones complejas conjugadas.'
    return f'Negativo: la fórmula pediría √({spoken(discriminant)}), que no es un número real.'


def _two_numbers(a, b, roots):
    if a != 1 or len(roots) != 2 or not all(root.is_Integer for root in roots):
        return None
    return f'Dos números que suman {spoken(-b)} y multiplicados dan {spoken(roots[0] * roots[1])}: {listed(in_order(roots))}.'


def _pair(first, second):
    tidy = [
        (
            sp.radsimp(sp.expand(root))
            if root.is_number
            else simplest(sp.cancel(root) if not root.has(Pow(S(2), S.Half)) else root)
        )
        for root in (first, second)
    ]
    return tidy if tidy[0] != tidy[1] else tidy[:1]


def _pure_power(poly, unknown, isolated=False):
    """a·xⁿ + c = 0."""
    x, n = unknown.symbol, poly.degree()
    value = simplest(-poly.coeff_monomial(1) / poly.LC())
    value = _multiplied_out(value)
    way = Way()
    if not isolated:
        way.add(f'Despejar {spoken(x**n)}', equation(x**n, value))
    if unknown.complex:
        way.roots = complex_roots(value, n)
        if n > 2:
            if not value.free_symbols:
                way.add('Módulo y argumento', _polar_line(value, n), 'El módulo es la raíz del módulo, y el argumento se divide.')
            return way.add(
                f'Raíces {_ordinal(n)}',
                statement(way, unknown),
                f'Hay {n}: mismo módulo, y argumentos separados 360°/{n}.',
            )
        return way.add('Raíz cuadrada', statement(way, unknown))
    if n % 2 == 0 and value.is_negative:
        return way.add('Conclusión', statement(way, unknown), 'Una potencia de exponente par nunca es negativa.')
    root = square_root(value) if n == 2 else real_root(value, n)
    way.roots = [root] if n % 2 or value == 0 else [root, -root]
    why = 'Vale con los dos signos, porque el exponente es par.' if n % 2 == 0 else None
    if value.free_symbols and n % 2 == 0:
        why = f'Con los dos signos, y solo si {spoken(value)} ≥ 0.'
    return way.add(
        {2: 'Raíz cuadrada', 3: 'Raíz cúbica'}.get(n, f'Raíz {_ordinal(n)[:-1]}'), statement(way, unknown), why
    )


def real_root(value, n):
    """The real n-th root, as the reader of typed texts gives it: ∛(−8) is −2."""
    if n % 2 and (value.is_negative or value.as_coeff_Mul()[0].is_negative):
        return -Pow(-value, Rational(1, n))
    return Pow(value, Rational(1, n))


def complex_roots(value, n):
    """The n-th roots of a complex number, from the principal one on."""
    if n == 2:
        root = square_root(value)
        return [root, -root]
    if value.free_symbols:
        return [Pow(value, Rational(1, n)) * sp.exp(2 * sp.pi * S.ImaginaryUnit * k / n) for k in range(n)]
    size, angle = sp.simplify(sp.Abs(value)), sp.arg(value)
    found = []
    for k in range(n):
        turned = (angle + 2 * sp.pi * k) / n
        root = real_root(size, n) * (sp.cos(turned) + S.ImaginaryUnit * sp.sin(turned))
        found.append(sp.expand(root))
    if all(map(_is_short, (part for root in found for part in root.as_real_imag()))):
        return found
    return [real_root(size, n) * sp.exp(S.ImaginaryUnit * (angle + 2 * sp.pi * k) / n) for k in range(n)]


def _is_short(part):
    """Whether it is a single term without a root in a root, as in −1 + i√3."""
    return not part.is_Add and not any(power.base.has(Pow) for power in part.atoms(Pow)) and not part.has(sp.Function)


def _polar_line(value, n):
    """|w| and its angle, and those of the first root and the next."""
    size, angle = sp.simplify(sp.Abs(value)), sp.arg(value) * 180 / sp.pi
    first, turn = angle / n, Rational(360, n)
    sign = '=' if angle.is_Rational else r'\approx'

    def degrees(number):
        return rf'{L(number) if number.is_Rational else decimal(number.evalf(), 5)}^{{\circ}}'

    start = f'{degrees(first)} + ' if first != 0 else ''
    return rows(
        rf'|{L(value)}| = {L(size)},\quad \theta {sign} {degrees(angle)}',
        rf'r = {L(real_root(size, n))},\quad \theta_k {sign} {start}{degrees(turn)}\,k',
    )


def _ordinal(n):
    names = {2: 'cuadradas', 3: 'cúbicas', 4: 'cuartas', 5: 'quintas', 6: 'sextas', 7: 'séptimas', 8: 'octavas'}
    return names.get(n, f'{n}-ésimas')


def _null_product(left, factors, unknown):
    """A product that is already written out, and equals 0."""
    bases = list(
        dict.fromkeys(factor.base if factor.is_Pow and factor.exp.is_Integer else factor for factor in factors)
    )
    return _eachbracketed(bases, unknown)


def _eachbracketed(bases, unknown):
    """Sets every factor to 0; those of first degree give their root at once."""
    x = unknown.symbol
    bases = sorted(bases, key=lambda base: sp.degree(base, x))
    way, harder = Way(), []
    parts = []
    for base in bases:
        if sp.degree(base, x) == 1:
            way.roots.append(simplest(-sp.expand(base).coeff(x, 0) / sp.expand(base).coeff(x, 1)))
            parts.append(equation(x, way.roots[-1]))
        else:
            harder.append(base)
            parts.append(equation(sp.expand(base)))
    if not harder:
        way.roots = list(dict.fromkeys(way.roots))
        return way.add(
            'Anular cada factor' if len(bases) > 1 else 'Anular la base',
            statement(way, unknown),
            FACTORS_WHY if len(bases) > 1 else None,
        )
    if len(bases) > 1:
        way.add(
            'Anular cada factor',
            rows(*(part + (r'\quad\text{o}' if part != parts[-1] else '') for part in parts)),
            FACTORS_WHY,
        )
    known = way.roots
    for base in harder:
        inner = _way(sp.expand(base), S.Zero, unknown, brief=True)
        if not inner.roots:
            way.add('Descartar un factor', rf'{L(sp.expand(base))} \ne 0', 'No se anula para ningún número real.')
        else:
            way.steps += inner.steps
        known = known + [root for root in inner.roots if root not in known]
    way.roots = known
    said = statement(way, unknown)
    return way if way.steps[-1]['latex'] == said else way.add('Reunir las soluciones', said)


def _higher_degree(poly, unknown, brief):
    x = unknown.symbol
    if len(poly.terms()) == 2 and poly.coeff_monomial(1) != 0:
        return _pure_power(poly, unknown)
    lowest = min(monomial[0] for monomial, _ in poly.terms())
    if lowest:
        rest = Poly(sp.expand(poly.as_expr() / x**lowest), x)
        way = Way().add('Sacar factor común', f'{L(x**lowest)} \\left({L(rest.as_expr())}\\right) = 0')
        inner = _way(rest.as_expr(), S.Zero, unknown, brief=True)
        if rest.degree() > 1:
            way.add('Anular cada factor', rows(rf'{L(x)} = 0\quad\text{{o}}', equation(rest.as_expr())), FACTORS_WHY)
            way.steps += inner.steps
        way.roots = [S.Zero, *(root for root in inner.roots if root != 0)]
        return way.add('Reunir las soluciones' if rest.degree() > 1 else 'Anular cada factor', statement(way, unknown))
    jump = gcd(*(monomial[0] for monomial, _ in poly.terms()))
    if jump > 1 and poly.degree() // jump <= 3:
        return _in_a_power(poly, jump, unknown)
    if poly.free_symbols_in_domain:
        return _with_letters(poly, unknown)
    poly, factors = _factored(poly)
    if len(factors) == 1 and factors[0][1] == 1:
        return _irreducible(poly, unknown, brief)
    return _by_division(poly, factors, unknown)


def _factored(poly):
    """The polynomial and its factors, which may have the same roots as its coefficients: x − √2."""

    def over_its_roots():
        extended = Poly(poly.as_expr(), *poly.gens, extension=True)
        return extended, sp.factor_list(extended)[1]

    return within(2, over_its_roots, (poly, [(poly, 1)])) if poly.domain.is_EX else (poly, sp.factor_list(poly)[1])


def _in_a_power(poly, jump, unknown):
    """x⁴ − 5x² + 4 = 0 is of second degree in t = x²."""
    x, t = unknown.symbol, fresh_letter('tuvwspqz', unknown.symbol, complex_domain=unknown.complex)
    inner = Poly([poly.coeff_monomial(x ** (k * jump)) for k in range(poly.degree() // jump, -1, -1)], t)
    way = Way().add(
        'Cambio de variable',
        rf'{L(t)} = {L(x**jump)},\quad {L(x ** (2 * jump))} = {L(t**2)}',
        f'Todos los exponentes son múltiplos de {jump}.',
    )
    way.add(f'Escribir todo en {t}', equation(inner.as_expr()))
    found = _way(inner.as_expr(), S.Zero, Unknown(t, unknown.complex), brief=True)
    way.steps += found.steps
    if not found.roots:
        return way.add('Conclusión', statement(way, unknown))
    lines, is_impossible = [], False
    for value in found.roots:
        roots = _pure_power(Poly(x**jump - value, x), unknown).roots if value != 0 else [S.Zero]
        if value.has(sp.Float):
            roots = [root.evalf(15) for root in roots]
        way.roots += [root for root in roots if root not in way.roots]
        lines += follows(equation(x**jump, value), x, roots)
        is_impossible |= not roots
    if is_impossible:
        way.add('Deshacer el cambio', rows(*lines), 'Una potencia de exponente par nunca es negativa.')
    else:
        way.add('Deshacer el cambio', rows(*lines))
    return way.add('Reunir las soluciones' if len(lines) > 1 else 'Solución', statement(way, unknown))


def _by_division(poly, factors, unknown):
    """Takes out one rational root after another (Ruffini); what is left over Q is set to 0 factor by factor."""
    x = unknown.symbol
    way, taken, rest = Way(), [], poly
    rational = in_order(
        [
            -factor.coeff_monomial(1) / factor.LC()
            for factor, times in factors
            for _ in range(times)
            if factor.degree() == 1 and (factor.coeff_monomial(1) / factor.LC()).is_Rational
        ]
    )
    rational.sort(key=lambda root: (root.q, abs(root), root))
    for at, root in enumerate(rational):
        if rest.degree() <= 2:
            break
        factor = Poly(root.q * x - root.p, x)
        if at == 0:
            kind = 'entera' if root.q == 1 else 'racional'
            way.add(f'Buscar una raíz {kind}', f'{_at(poly, root)} = 0', _where_sought(poly, root, kind))
        rest = rest.div(factor)[0]
        taken.append(factor.as_expr())
        if at == 0:
            way.add(
                f'Dividir entre {spoken(factor.as_expr())}',
                equation(_product([*taken, rest.as_expr()])),
                f'Como {spoken(root)} es raíz, {spoken(factor.as_expr())} es factor y la división (Ruffini) es exacta.',
            )
    if len(taken) > 1:
        others = {root: rational[1 : len(taken)].count(root) for root in rational[1 : len(taken)]}
        again = (
            'También es raíz '
            + listed(
                [
                    spoken(root)
                    + (
                        ' (otra vez)'
                        if root == rational[0]
                        else ' (doble)' if times == 2 else f' ({times} veces)' if times > 2 else ''
                    )
                    for root, times in others.items()
                ]
            )
            + '.'
        )
        way.add('Seguir con Ruffini', equation(_product([*taken, rest.as_expr()])), again)
    left_over = sp.factor_list(rest)[1]
    is_for_formula = rest.degree() == 2 and rest.has(S.ImaginaryUnit)
    if not is_for_formula and (len(left_over) > 1 or left_over[0][1] > 1):
        bases = [
            factor.as_expr()
            for factor, times in sorted(left_over, key=lambda item: (item[0].degree(), str(item[0])))
            for _ in range(times)
        ]
        why = None
        if rest.degree() == 2:
            a, b, _ = rest.all_coeffs()
            why = _two_numbers(
                a, b, in_order([-Poly(base, x).coeff_monomial(1) / Poly(base, x).LC() for base in bases])
            )
        taken += bases
        way.add('Factorizar', equation(_product(taken)), why)
    else:
        taken.append(rest.as_expr())
    inner = _eachbracketed(list(dict.fromkeys(taken)), unknown)
    inner.roots = in_order(inner.roots)
    if inner.steps and len(inner.steps) == 1:
        inner.steps[0]['latex'] = statement(inner, unknown)
    else:
        inner.steps = [*inner.steps[:-1], {**inner.steps[-1], 'latex': statement(inner, unknown)}]
    return way.follow(inner)


def _is_rational(poly):
    return all(coefficient.is_Rational for coefficient in poly.all_coeffs())


_IRRATIONAL = {S.ImaginaryUnit: 'i', sp.pi: 'π', sp.E: 'e'}


def _where_sought(poly, root, kind):
    """Why this root was found among all numbers."""
    if not _is_rational(poly):
        others = next((name for sign, name in _IRRATIONAL.items() if poly.has(sign)), 'raíces')
        return f'Una raíz {kind} anula por separado los términos con {others} y los demás.'
    ends = abs(poly.coeff_monomial(1))
    if root.q > 1:
        return f'El numerador de una raíz racional divide a {ends}, y el denominador a {poly.LC()}.'
    tried = listed([f'±{d}' for d in sp.divisors(ends)]) if len(sp.divisors(ends)) <= 6 else 'sus divisores'
    return f'Si hay una raíz entera, divide al término independiente. Se prueban {tried}.'


def _product(factors):
    """The factors as written, equal ones as a power."""
    counts = {}
    for factor in factors:
        counts[factor] = counts.get(factor, 0) + 1
    return Mul(
        *(Pow(factor, times, evaluate=False) if times > 1 else factor for factor, times in counts.items()),
        evaluate=False,
    )


def _at(poly, value):
    """The polynomial with a number in place of the unknown, still to be worked out: (-1)^3 - 4 (-1)^2 + …"""
    text = ''
    for (power,), coefficient in poly.terms():
        base = L(value) if value >= 0 and value.q == 1 else rf'\left({L(value)}\right)'
        raised = '' if power == 0 else base if power == 1 else f'{base}^{{{power}}}'
        is_negative = coefficient.is_negative or coefficient.could_extract_minus_sign()
        coefficient = sp.expand(-coefficient) if is_negative else coefficient
        size = '' if coefficient == 1 and raised else (factor_latex if raised or is_negative else L)(coefficient)
        dot = r' \cdot ' if size and raised and not base.startswith(r'\left') else ''
        sign = '-' if is_negative else '+' if text else ''
        text += f' {sign} ' + size + dot + raised
    return text.strip()


def _irreducible(poly, unknown, brief):
    why = 'Con números racionales no se puede factorizar. Se buscan valores aproximados.'
    f = poly.as_expr()
    if not unknown.complex:
        zeros = [sp.Float(root, 15) for root in poly.nroots(n=17, maxsteps=100) if root.is_real]
        if brief and zeros:
            way = Way(roots=in_order(zeros))
            return way.add(
                'Solución aproximada' if len(zeros) == 1 else 'Soluciones aproximadas',
                statement(way, unknown),
                'Ningún número racional la cumple: se aproxima con el método de Newton.',
            )
        return approximate_way(f, unknown, zeros, why)
    way = Way(roots=list(poly.nroots(n=15, maxsteps=100)))
    way.add('Sin fórmula sencilla', equation(f), why)
    return way.add(
        'Soluciones aproximadas', statement(way, unknown), f'Por su grado tiene {poly.degree()} soluciones en ℂ.'
    )


def _with_letters(poly, unknown):
    """Higher degree with letters as coefficients: factors where it can, else the general formulas."""
    factors = [factor for factor, _ in sp.factor_list(poly.as_expr(), unknown.symbol)[1] if factor.has(unknown.symbol)]
    if len(factors) > 1:
        way = Way().add('Factorizar', equation(sp.factor(poly.as_expr())))
        return way.follow(_eachbracketed(factors, unknown))
    roots = list(sp.roots(poly)) if poly.degree() <= 4 else []
    if not roots:
        raise _NoFormula
    way = Way(roots=roots)
    way.warnings.append(
        'Son las fórmulas generales: según los valores de las letras, algunas soluciones no son reales.'
    )
    return way.add('Fórmula de Cardano' if poly.degree() == 3 else 'Fórmula de Ferrari', statement(way, unknown))
