"""Equations with fractions, absolute values and roots."""

import sympy as sp
from sympy import Abs, Add, Mul, Pow, Rational, S

from tv_board import equal, rows
from tv_core import same_value, spoken, to_latex as L
from tv_root_checks import discard, kernels, satisfies
from tv_solutions import OR, Unknown, Way, either, equation, in_order, listed, statement, united
from tv_substitution import letter_for, through
from tv_values import exact_at

MOST_SQUARINGS = 4


# --- fractions -----------------------------------------------------------------------------------------------------


def fractions_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    terms = [[(term, *sp.fraction(sp.together(term))) for term in Add.make_args(side)] for side in (left, right)]
    common = S.One
    for _, _, below in terms[0] + terms[1]:
        common = sp.lcm(common, below)
    poles = solve(sp.Poly(common, x).as_expr(), S.Zero, unknown, depth=depth + 1).roots if common.has(x) else []
    way = Way()
    if poles:
        way.add(
            'Valores excluidos',
            r',\quad '.join(rf'{L(x)}\ne {L(pole)}' for pole in in_order(poles)),
            'Anulan algún denominador, y no se puede dividir entre 0.',
        )
    cleared = []
    for side in terms:
        pieces = []
        for _, above, below in side:
            rest = sp.factor(sp.cancel(common / below))
            whole = above * rest
            pieces.append(
                Mul(*Mul.make_args(above), *Mul.make_args(rest), evaluate=False)
                if whole.has(Add) and 1 not in (above, rest) and whole != 0
                else whole
            )
        cleared.append(pieces)
    written = [_joined(pieces) for pieces in cleared]
    way.add(
        'Quitar denominadores',
        equal(*written),
        (
            f'Se multiplica todo por {spoken(sp.factor(common))}, que no es 0.'
            if len(spoken(sp.factor(common))) < 40
            else 'Se multiplica todo por el denominador común, que no es 0.'
        ),
    )
    flat = [sp.expand(Add(*pieces)) for pieces in cleared]
    way.follow(solve(flat[0], flat[1], unknown, brief=True, depth=depth + 1))
    if way.always and poles:
        way.always = r',\quad '.join(rf'{L(x)}\ne {L(pole)}' for pole in in_order(poles))
        return way.add('Quitar los valores excluidos', way.always)
    false = [root for root in way.roots if any(_same(root, pole) for pole in poles)]
    which = 'estaba excluido' if len(false) == 1 else 'estaban excluidos'
    return discard(
        way, unknown, false, f'{listed(false) if false else ""} {which}: la ecuación original no tiene sentido ahí.'
    )


def _joined(pieces):
    text = ''
    for piece in pieces:
        written = L(piece)
        text += written if not text else f' {written}' if written.startswith('-') else f' + {written}'
    return text


def _same(a, b):
    return a == b or same_value(a, b, 1e-12) is True


# --- absolute values -----------------------------------------------------------------------------------------------


def absolute_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    whole = sp.expand(left - right)
    bars = sorted(
        (kernel for kernel in kernels(whole, x) if isinstance(kernel, Abs)), key=lambda kernel: kernel.sort_key()
    )
    way = Way()
    if bars == [Abs(x)] and whole.has(x**2):
        t = letter_for(unknown)
        inner = whole.subs(bars[0], t).replace(
            lambda part: part.is_Pow and part.base == x and part.exp % 2 == 0, lambda part: t**part.exp
        )
        if not inner.has(x):
            way.add(
                'Cambio de variable',
                rf'{L(t)} = |{L(x)}|,\quad {L(x**2)} = {L(t**2)}',
                'Un número y su valor absoluto tienen el mismo cuadrado.',
            )
            return through(way, bars[0], t, inner, unknown, solve, depth, 'Un valor absoluto nunca es negativo.')
    if len(bars) == 1:
        factor, rest = whole.coeff(bars[0], 1), whole.coeff(bars[0], 0)
        if factor.is_number and sp.expand(factor * bars[0] + rest - whole) == 0:
            return _one_absolute(way, bars[0], sp.expand(-rest / factor), left, right, unknown, solve, depth)
    if len(bars) == 2 and 0 in (sp.expand(whole - bars[0] + bars[1]), sp.expand(whole + bars[0] - bars[1])):
        return _two_cases(way, bars[0].args[0], bars[1].args[0], unknown, solve, depth)
    if all(bar.args[0].is_polynomial(x) for bar in bars):
        return _by_intervals(way, whole, bars, unknown, solve, depth)
    return None


def _one_absolute(way, bar, value, left, right, unknown, solve, depth):
    x = unknown.symbol
    if (left, right) != (bar, value):
        way.add('Despejar el valor absoluto', equation(bar, value))
    if value.is_negative:
        return way.add('Conclusión', statement(way, unknown), 'Un valor absoluto nunca es negativo.')
    if value == 0:
        way.add('Anular lo de dentro', equation(bar.args[0]), 'Solo el 0 tiene valor absoluto 0.')
        return way.follow(solve(bar.args[0], S.Zero, unknown, brief=True, depth=depth + 1))
    if value.has(x):
        bound = _linear_bound(value, x)
        way.add(
            'Condición',
            rf'{L(value)}\ge 0' + (rf' \;\Rightarrow\; {bound}' if bound and bound != rf'{L(value)}\ge 0' else ''),
            'Un valor absoluto nunca es negativo.',
        )
    _two_cases(way, bar.args[0], value, unknown, solve, depth)
    if way.always:  # one case is the condition itself: |x| = x
        way.always = bound or rf'{L(value)}\ge 0'
        return way.add(
            'Quedarse con la condición', way.always, 'Un caso se cumple siempre, así que basta la condición.'
        )
    false = [root for root in way.roots if value.has(x) and not satisfies(left, right, unknown, root)]
    return discard(way, unknown, false, f'No cumple {spoken(value)} ≥ 0.')


def _linear_bound(value, x):
    """2x ≥ 0 as x ≥ 0."""
    if not value.is_polynomial(x) or sp.degree(value, x) != 1 or value.free_symbols != {x}:
        return None
    slope, start = value.coeff(x, 1), value.coeff(x, 0)
    sign = r'\ge' if slope > 0 else r'\le'
    return rf'{L(x)}{sign} {L(-start / slope)}'


def _two_cases(way, inside, value, unknown, solve, depth):
    x = unknown.symbol
    cases = [(inside, value), (inside, sp.expand(-value))]
    if inside == x and not value.has(x):
        way.roots = [value, -value]
        return way.add(
            'Separar en dos casos', statement(way, unknown), 'Dos números opuestos tienen el mismo valor absoluto.'
        )
    way.add(
        'Separar en dos casos',
        rows(equation(*cases[0]) + r'\quad\text{o}', equation(*cases[1])),
        'Dos números con el mismo valor absoluto son iguales u opuestos.',
    )
    found = [solve(*case, unknown, brief=True, depth=depth + 1) for case in cases]
    way.roots = united(*(inner.roots for inner in found))
    way.always = next((inner.always for inner in found if inner.always), '')
    for inner in found:
        way.warnings += inner.warnings
    return way.add(
        'Resolver cada caso',
        (
            statement(way, unknown)
            if not way.always
            else rows(
                *(
                    equation(*case) + (r'\quad\text{(siempre)}' if inner.always else '')
                    for case, inner in zip(cases, found)
                )
            )
        ),
    )


def _by_intervals(way, whole, bars, unknown, solve, depth):
    """Takes the bars away between one change of sign and the next."""
    x = unknown.symbol
    turns = set()
    for bar in bars:
        turns.update(solve(bar.args[0], S.Zero, Unknown(x), depth=depth + 1).roots)
    if not all(turn.is_number for turn in turns) or not turns:
        return None
    turns = in_order(turns)
    way.add(
        'Cambios de signo',
        r',\quad '.join(equation(x, turn) for turn in turns),
        'Ahí se anula lo que hay dentro de cada valor absoluto.',
    )
    lines, whole_pieces = [], []
    for low, high in zip([None, *turns], [*turns, None]):
        inside = high - 1 if low is None else low + 1 if high is None else (low + high) / 2
        plain = whole
        for bar in bars:
            plain = plain.subs(bar, bar.args[0] if bar.args[0].subs(x, inside) > 0 else -bar.args[0])
        plain = sp.expand(plain)
        where = (
            rf'{L(x)} < {L(high)}'
            if low is None
            else rf'{L(x)}\ge {L(low)}' if high is None else rf'{L(low)}\le {L(x)} < {L(high)}'
        )
        inner = solve(plain, S.Zero, unknown, brief=True, depth=depth + 1)
        if inner.always:  # the bars are continuous, so the ends belong to the piece
            whole_pieces.append((low, high))
        fitting = [root for root in inner.roots if (low is None or root >= low) and (high is None or root < high)]
        way.roots += [root for root in fitting if root not in way.roots]
        result = (
            either(x, fitting)
            if fitting and r'\begin' not in either(x, fitting)
            else r'\text{ninguna}' if not fitting else ''
        )
        always = '0 = 0' if plain == 0 else rf'{L(plain)} \ne 0'
        lines.append(
            rf'{where}:\quad {equation(plain)} \;\Rightarrow\; {result}' if plain.has(x) else rf'{where}:\quad {always}'
        )
    way.add(
        'Resolver por tramos',
        rows(*lines),
        'En cada tramo se quitan las barras con el signo que toca, y solo valen las soluciones de ese tramo.',
    )
    if whole_pieces:
        way.always = _with_pieces(x, whole_pieces, way.roots)
    return way.add('Reunir las soluciones', statement(way, unknown))


def _with_pieces(x, pieces, roots):
    """−6 ≤ x ≤ −5 o x = 2."""
    joined = [pieces[0]]
    for low, high in pieces[1:]:
        joined[-1:] = [(joined[-1][0], high)] if joined[-1][1] == low else [joined[-1], (low, high)]
    said = [
        (
            rf'{L(x)} \le {L(high)}'
            if low is None
            else rf'{L(x)} \ge {L(low)}' if high is None else rf'{L(low)} \le {L(x)} \le {L(high)}'
        )
        for low, high in joined
    ]
    inside = [
        root
        for root in roots
        if any((low is None or root >= low) and (high is None or root <= high) for low, high in joined)
    ]
    return OR.join(said + [equation(x, root) for root in roots if root not in inside])


# --- roots ---------------------------------------------------------------------------------------------------------


def radical_way(left, right, unknown, solve, depth):
    x = unknown.symbol
    if depth > MOST_SQUARINGS:
        return None
    whole = sp.expand(left - right)
    roots = sorted(
        (kernel for kernel in kernels(whole, x) if kernel != x),
        key=lambda kernel: (-kernel.count_ops(), kernel.sort_key()),
    )
    if not roots:  # they cancelled
        return (
            Way().add('Simplificar', equation(whole)).follow(solve(whole, S.Zero, unknown, brief=True, depth=depth + 1))
        )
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
    can_lie = not rest.is_number and index % 2 == 0
    way.add(
        title,
        equal(L(raised), L(squared)),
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
        return L(exact_at(side, {x: root}).evalf(6))
    value = exact_at(side, {x: root})
    if value.is_real is False or value is S.NaN:
        return r'\text{(no existe)}'
    value = sp.sqrtdenest(sp.expand(value)) if value.is_number else value
    if side.is_Pow and side.exp == S.Half and value.is_Rational:
        return rf'\sqrt{{{L(sp.expand(side.base.subs(x, root)))}}} = {L(value)}'
    return L(value)
