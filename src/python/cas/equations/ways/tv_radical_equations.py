"""Equations with the unknown under a root."""

import sympy as sp
from sympy import Add, Pow, Rational, S

from tv_board import equal, rows
from tv_core import spoken, to_latex as L
from tv_root_checks import discard, kernels, satisfies
from tv_solutions import Way, equation, statement
from tv_substitution import letter_for, through
from tv_values import exact_at

MOST_SQUARINGS = 4


def radical_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    if depth > MOST_SQUARINGS:
        return None
    apart = sp.expand(left - right)
    whole = _joined(apart, x)
    roots = sorted(
        (kernel for kernel in kernels(whole, x) if kernel != x),
        key=lambda kernel: (-kernel.count_ops(), kernel.sort_key()),
    )
    if not roots:  # they cancelled
        return (
            Way().add('Simplificar', equation(whole)).follow(solve(whole, S.Zero, unknown, brief=True, depth=depth + 1))
        )
    if not all(kernel.is_Pow for kernel in roots):  # √(x²) has become |x|
        return None
    if any(kernel.exp < 0 for kernel in roots):
        above, below = sp.fraction(sp.together(whole))
        if below.has(x):
            way = Way().add(
                'Quitar denominadores',
                equation(sp.expand(above)),
                'Se multiplica por el denominador, que no puede ser 0.',
            )
            way.follow(solve(sp.expand(above), S.Zero, unknown, brief=True, depth=depth + 1))
            return _without_false(way, left, right, unknown, solve, depth) if depth == 0 else way
    if len(roots) == 2 and all(kernel.exp == Rational(1, 3) for kernel in roots):
        way = _two_cube_roots(whole, roots, unknown, solve, depth)
        if way is not None:
            return _without_false(way, left, right, unknown, solve, depth) if depth == 0 else way
    if len(kernels(whole, x)) > 1 and all(kernel.base == x for kernel in roots):
        index, t = sp.ilcm(1, *(kernel.exp.q for kernel in roots)), letter_for(unknown)
        inner = sp.expand(whole.xreplace({kernel: t ** (index * kernel.exp) for kernel in roots}).subs(x, t**index))
        return through(
            Way(),
            Pow(x, Rational(1, index)),
            t,
            inner,
            unknown,
            solve,
            depth,
            'Una raíz de índice par nunca es negativa.',
        )
    if len(roots) == 4 and all(len([root for root in roots if side.has(root)]) == 2 for side in (left, right)):
        return _two_and_two(left, right, unknown, solve, depth)
    chosen = left if left in roots else right if right in roots else roots[0]
    index = chosen.exp.q
    factor, rest = whole.coeff(chosen, 1), whole.coeff(chosen, 0)
    if len(roots) > 1 and any(kernel.exp.q > 2 for kernel in roots) and len(Add.make_args(whole)) > 2:
        return None  # raising would only breed more roots
    if factor.has(*roots) or rest.has(chosen) or sp.expand(factor * chosen + rest - whole) != 0:
        return None
    if factor.is_number and not any(
        term.as_coeff_Mul()[0].q > 1
        for term in Add.make_args(sp.expand(rest / factor))
        if term.as_coeff_Mul()[0].is_Rational
    ):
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
    can_lie = (not rest.is_number or whole != apart) and index % 2 == 0
    way.add(
        title,
        equal(*map(L, (squared, raised) if chosen == right else (raised, squared))),
        (
            'Quita la raíz, pero puede añadir soluciones falsas. Habrá que comprobar.'
            if can_lie
            else (
                'Quita la raíz sin añadir soluciones: cada número tiene un solo cubo.'
                if index == 3
                else 'Los dos lados son positivos: no se añade ninguna solución.'
            )
        ),
    )
    way.follow(solve(sp.expand(raised), sp.expand(squared), unknown, brief=True, depth=depth + 1))
    return _without_false(way, left, right, unknown, solve, depth) if depth == 0 and can_lie else way


def _joined(whole, x):
    """√A·√B as √(A·B), which may have a value where the two roots have none."""

    def is_root(part):
        return part.is_Pow and part.exp == S.Half and part.base.has(x)

    terms = []
    for term in Add.make_args(whole):
        inside = [part.base for part in sp.Mul.make_args(term) if is_root(part)]
        if len(inside) > 1:
            rest = sp.Mul(*(part for part in sp.Mul.make_args(term) if not is_root(part)))
            term = rest * sp.sqrt(sp.expand(sp.Mul(*inside)))
        terms.append(term)
    return Add(*terms)


def _two_and_two(left, right, unknown, solve, depth):
    """√A + √B = √C + √D: squared as it stands, two products of roots are left."""
    why = 'Con dos raíces a cada lado, al elevar quedan solo dos. Habrá que comprobar.'
    way = Way().add('Elevar al cuadrado', equal(L(Pow(left, 2)), L(Pow(right, 2))), why)
    way.follow(solve(sp.expand(left**2), sp.expand(right**2), unknown, brief=True, depth=depth + 1))
    return _without_false(way, left, right, unknown, solve, depth) if depth == 0 else way


def _two_cube_roots(whole, roots, unknown, solve, depth):
    """∛A ± ∛B = c: in the cube of the sum, the sum itself comes back, and is c."""
    (p, q), (first, second) = (whole.coeff(root, 1) for root in roots), (root.base for root in roots)
    total = sp.expand(p * roots[0] + q * roots[1] - whole)
    if not (p.is_number and q.is_number and total.is_number) or total == 0:
        return None
    product = Pow(sp.expand(first * second), Rational(1, 3))
    left, right = sp.expand(p**3 * first + q**3 * second) + 3 * p * q * total * product, total**3
    why = f'(a + b)³ = a³ + b³ + 3ab(a + b), y a + b vale {spoken(total)}. Habrá que comprobar.'
    way = Way().add('Elevar al cubo', equation(left, right), why)
    return way.follow(solve(left, right, unknown, brief=True, depth=depth + 1))


def _without_false(way, left, right, unknown, solve, depth):
    """Puts every root back into the equation as it was, and shows what comes out.

    None when the roots came from a search: that of the equation as it was says more."""
    if way.warnings:
        return None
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
        return L(exact_at(side, {x: root}).evalf(6))
    value = exact_at(side, {x: root})
    if value.is_real is False or value is S.NaN:
        return r'\text{(no existe)}'
    value = sp.sqrtdenest(sp.expand(value)) if value.is_number else value
    if side.is_Pow and side.exp == S.Half and value.is_Rational:
        return rf'\sqrt{{{L(sp.expand(side.base.subs(x, root)))}}} = {L(value)}'
    return L(value)
