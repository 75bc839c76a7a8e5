"""A limit worked out on the board, move by move, with the techniques of the classroom."""

from dataclasses import dataclass, replace

from sympy import (
    AccumBounds,
    Abs,
    Add,
    Expr,
    Mul,
    Pow,
    S,
    Symbol,
    cancel,
    cos,
    exp,
    factor_terms,
    fraction,
    limit,
    log,
    nan,
    oo,
    sin,
    together,
)
from sympy.functions.elementary.trigonometric import TrigonometricFunction

from tv_board import Board, equal, plugged, rows
from tv_core import factor_latex, spoken, step
from tv_by_derivatives import LHOPITAL, quotient_line
from tv_core import to_latex as L
from tv_limit_moves import Move
from tv_limit_rules import next_move
from tv_limit_values import JUMPS, Open, Way, bounded_factors, leading_term, rational_limit, settled, sign_near, tends
from tv_values import exact_at
from tv_zero_over_zero import NOTABLE_LIMIT

BRACKETS = {
    '0/0': r'\frac{0}{0}',
    '∞/∞': r'\frac{\infty}{\infty}',
    '0·∞': r'0\cdot\infty',
    '∞−∞': r'\infty-\infty',
    '1^∞': r'1^{\infty}',
    '0^0': '0^0',
    '∞^0': r'\infty^0',
}
POWERS = ('1^∞', '0^0', '∞^0')
INDETERMINATE = 'Indeterminación'  # its form follows in the title
SIDE_NAMES = {'-': 'izquierda', '+': 'derecha'}
MOST_MOVES = 9
MOST_STEPS = 12


@dataclass(frozen=True)
class Typed:
    """The function as it was typed: its LaTeX, and its parts before anything was joined."""

    latex: str
    parts: Expr

    @property
    def in_brackets(self):
        return self.parts.is_Add or self.latex.startswith('-')


def written(f):
    return Typed(L(f), f)


def work_out(f, way, shown=None):
    """The value (nan when there is none) with its steps; None when no school method leads there."""
    shown = shown or written(f)
    board = Board(way.lim(shown.latex, shown.in_brackets))
    try:
        value = _solve(f, way, board, MOST_MOVES, shown)
    except Open:  # a move needed a sign that cannot be told
        value = None
    if value is None or len(board.steps) > MOST_STEPS:
        return value, []
    return value, board.steps


def _solve(f, way, board, moves, shown=None, derived=False):
    """Carries the board's main line on until the limit is read off its parts. `shown` is how f was typed."""
    named = False
    shown = shown or written(f)
    while moves > 0:
        moves -= 1
        if not f.has(way.x):
            if not board.steps:
                board.on('Función constante', L(f), why=f'No depende de {way.x}.')
            return f
        try:
            value = tends(f, way)
        except Open as gap:
            form, where = gap.form, gap.where
        else:
            if derived and isinstance(value, AccumBounds):  # then L'Hôpital's rule says nothing
                return None
            return _read_off(f, way, value, board)
        if form == 'sides':
            return _both_sides(f, way, board, moves, shown, derived)
        if form == 'unknown':
            factored = factor_terms(f)
            move = next_move(f, way, form)
            if move is None and f.is_Add and factored.is_Mul:
                move = Move((('Sacar factor común', [way.lim_of(factored)], ''),), factored)
            if move is None:
                return _waves_that_meet(f, way, board, moves)
            for title, values, why in move.lines:
                board.on(title, *values, why=why)
            f, shown = move.then, written(move.then)
            continue
        if not named or form in POWERS:
            is_difference = form == '∞/∞' and _is_difference(f, way)
            open_part = shown if where == f or is_difference else written(where)
            seen = '∞−∞' if is_difference else _form_as_written(form, open_part.parts, way)
            board.steps.append(
                step(
                    f'{INDETERMINATE} {_form_name(seen)}',
                    equal(open_part.latex, rf'\left[{BRACKETS[seen]}\right]', sign=r'\to'),
                    '' if named else _WHY_OPEN.get(seen, ''),
                )
            )
            named = True
            if seen != form and where == f:
                title, values, why = quotient_line(*fraction(f), way)
                board.on(title, *values, why=why)
        if form in POWERS and where == f:
            return _exponential(f, way, board, form, moves)
        if where != f:
            inside = _inside(f, where, way, board, moves)
            if inside is not None:
                return inside
        if way.side == '+-' and f.has(Abs) and _turns(f, way):
            return _both_sides(f, way, board, moves, shown, derived)
        move = next_move(f, way, form, derived)
        if move is None:
            value = _part_first(f, where, way, board, moves)
            if value is None:
                return None
            way = replace(way, known=(*way.known, (where, value)))
            continue
        if _is_notable(move) and moves == MOST_MOVES - 1 and way.side == '+-':
            return _notable_from_both_sides(move, way, board, shown)
        for title, values, why in move.lines:
            is_value = not move.then.has((move.way or way).x)
            if (title, why) == move.lines[-1][::2] and is_value and values[-1] != L(move.then):
                values = [*values, L(move.then)]
            if title == LHOPITAL and derived:
                title, why = (
                    'L’Hôpital otra vez',
                    'Seguía saliendo una indeterminación. Sin ella la regla no se puede usar.',
                )
            board.on(title, *values, why=why)
        derived = derived or title == LHOPITAL
        f = move.then
        shown = written(f)
        way = move.way or way
    return None


def _part_first(f, where, way, board, moves):
    """The limit of the part that leaves all the rest open, or None."""
    if where == f or where is None or not f.has(where):
        return None
    part = Board(way.lim_of(where))
    value = _solve(where, way, part, moves)
    if value is None or value is nan:
        return None
    board.steps += [one for one in part.steps if not one['title'].startswith(INDETERMINATE)]
    return value


def _is_notable(move):
    return move.lines[0][0] == NOTABLE_LIMIT and move.then == 1


def _notable_from_both_sides(move, way, board, shown):
    """A limit that every student knows by heart: only its two sides are left to name."""
    whole, board.left, board.steps = board.left, '', []
    left, right = (equal(way.only(side).lim(shown.latex, shown.in_brackets), '1') for side in '-+')
    board.aside('Límite por la izquierda', left, why='Es un límite notable. ' + move.lines[0][2])
    board.steps.append(
        step(
            'Límite por la derecha', rows(right, f'{whole} = 1'), 'El límite existe solo si ambos laterales coinciden.'
        )
    )
    return move.then


_WHY_OPEN = {
    '0/0': '0/0 no es un número: hay que transformar la función.',
    '1^∞': 'La base se acerca a 1, pero se multiplica por sí misma cada vez más veces: hay que ver quién gana.',
    '∞−∞': 'Las dos partes crecen sin fin: depende de cuál crece más.',
    '0·∞': 'Un factor se anula y el otro crece sin fin: hay que ver quién gana.',
}


def _is_difference(f, way):
    """Whether quotients grow to both sides, as in x²/(x + 1) − x."""
    if not (f.is_Add and f.is_rational_function(way.x)):
        return False
    return {oo, -oo} <= {limit(term, way.x, way.a) for term in f.args}


def _form_as_written(form, parts, way):
    """x²·e^(−x) is a product, 0·∞, until it is written as x²/eˣ."""
    above, below = fraction(parts, exact=True)
    if form not in ('0/0', '∞/∞') or not parts.is_Mul:
        return form
    if not below.has(way.x):
        return '0·∞'
    try:
        return '0/0' if tends(above, way) == 0 == tends(below, way) else form
    except Open:
        return form


def _form_name(form):
    return {'0^0': '0⁰', '∞^0': '∞⁰'}.get(form, form)


def _turns(f, way):
    """Whether some |g| in f changes sign at the goal."""
    for bars in f.atoms(Abs):
        try:
            sign_near(bars.args[0], way)
        except Open:
            return True
    return False


def _read_off(f, way, value, board):
    """The last move: the parts settle the limit."""
    if isinstance(value, AccumBounds):
        if value.min == value.max:
            value = value.min
        else:
            return _oscillates(f, way, value, board)
    pole = _pole(f, way, value, board)
    if pole:
        return value
    x, a = way.x, way.a
    if value.is_finite and a.is_finite and not f.has(*JUMPS) and exact_at(f, {x: a}) == value:
        shown = plugged(f, x, a)
        first = board.left != ''
        board.on(
            f'Sustituir {x} = {spoken(a)}',
            *([shown, L(value)] if first and shown != L(value) else [L(value)]),
            why=f'La función es continua en {spoken(a)}: el límite es su valor.' if first else '',
        )
        return value
    squeezed = _squeeze(f, way, value, board)
    if squeezed:
        return value
    leader = leading_term(f, way) if f.is_Add and value.is_infinite else None
    if leader is not None:
        board.on(
            'Término que más crece',
            way.lim_of(leader),
            L(value),
            why=f'Al sacar {spoken(leader)} factor común, lo demás tiende a 0.',
        )
        return value
    shown = _parts_shown(f, way)
    board.on('Tomar límites', *([shown, L(value)] if shown and shown != L(value) else [L(value)]))
    return value


def _parts_shown(f, way):
    """The limits of the parts in their places: (3 + 0)/(2 − 0), [(2/3)^∞]. Empty when there is nothing to show."""

    def terms(side):
        text = ''
        for term in side.as_ordered_terms() if side.is_Add else [side]:
            minus = term.could_extract_minus_sign()
            value = tends(-term if minus else term, way)
            if not value.is_finite or isinstance(value, AccumBounds):
                return None
            text += ('-' if minus else '+' if text else '') + L(value)
        return text

    above, below = fraction(f)
    try:
        if (f.is_Pow or isinstance(f, exp)) and f.as_base_exp()[1].has(way.x):
            base, power = (settled(part, way) for part in (f.args if f.is_Pow else f.as_base_exp()))
            return rf'\left[{L(Pow(base, power, evaluate=False))}\right]' if power.is_infinite else ''
        top, bottom = terms(above), terms(below)
    except Open:
        return ''
    if top is None or bottom is None or not (above.is_Add or below.is_Add):
        return ''
    return top if below == 1 else rf'\frac{{{top}}}{{{bottom}}}'


def _pole(f, way, value, board):
    """A number over almost zero."""
    above, below = fraction(f)
    if not value.is_infinite or way.a.is_infinite or below == 1:
        return False
    try:
        if tends(below, way) != 0:
            return False
        top = tends(above, way)
        sign = sign_near(below, way)
    except Open:
        return False
    if not top.is_finite:
        return False
    x, a = way.x, way.a
    compare = {'+': f'{L(x)} > {L(a)}', '-': f'{L(x)} < {L(a)}'}.get(way.side, rf'{L(x)}\ne {L(a)}')
    zero = '0^+' if sign > 0 else '0^-'
    board.aside('Signo del denominador', rf'{compare} \;\Rightarrow\; {L(below)} {">" if sign > 0 else "<"} 0')
    board.on(
        'Dividir entre casi cero',
        rf'\left[\frac{{{L(top)}}}{{{zero}}}\right]',
        L(value),
        why=f'El numerador se acerca a {spoken(top)} y el denominador a 0: el cociente crece sin límite'
        f'{", en negativo" if value < 0 else ""}.',
    )
    return True


def _squeeze(f, way, value, board):
    """A bounded factor times one that tends to 0."""
    if value != 0 or f.is_Add:
        return False
    bounded = bounded_factors(f, way)
    if not bounded:
        return False
    ranges = [(part, tends(part, way)) for part in bounded]
    board.steps.append(
        step('Acotar', rows(*(rf'{L(bounds.min)}\le {L(part)}\le {L(bounds.max)}' for part, bounds in ranges)))
    )
    board.on(
        'Teorema del emparedado',
        '0',
        why=f'{spoken(f / Mul(*bounded))} tiende a 0, y lo que lo multiplica está acotado: el producto queda atrapado junto a 0.',
    )
    return True


def _oscillates(f, way, bounds, board):
    if bounds.min.is_finite and bounds.max.is_finite:
        board.steps.append(
            step(
                'Oscila sin fin',
                equal(L(bounds.min), L(f), L(bounds.max), sign=r'\le'),
                'Cerca del punto la función recorre ese intervalo una y otra vez: no se acerca a ningún valor.',
            )
        )
    board.left = ''
    board.aside('No existe', rf'{way.lim_of(f)}\ \text{{no existe}}')
    return nan


def _both_sides(f, way, board, moves, shown, derived):
    """The two one-sided limits, and what they say together."""
    if way.side != '+-':
        return None
    whole, board.left = board.left or way.lim_of(f), ''
    found = []
    for side in ('-', '+'):
        own = way.only(side)
        start = own.lim(shown.latex, shown.in_brackets)
        part = Board(start)
        value = _solve(f, own, part, moves, shown, derived)
        if value is None:
            return None
        found.append(value)
        board.steps += _condensed(part, start, f'Límite por la {SIDE_NAMES[side]}')
    left, right = found
    if left == right and left is not nan:
        board.aside('Conclusión', whole, L(left), why='El límite existe solo si ambos laterales coinciden.')
        return left
    reason = 'El límite existe solo si ambos laterales coinciden.'
    if nan in found:
        board.aside('No existe', rf'{whole}\ \text{{no existe}}', why='Uno de los laterales no existe.')
    else:
        board.aside('No existe', rf'{L(left)}\ne {L(right)} \;\Rightarrow\; {whole}\ \text{{no existe}}', why=reason)
    return nan


def _condensed(part, left, title):
    """One side in one step: what it starts from, what it comes down to, and its value."""
    values = part.values
    if not values:
        return [{**one, 'title': title if one is part.steps[-1] else one['title']} for one in part.steps]
    shown = values if len(values) < 4 else [values[0], *values[-2:]]
    reasons = [one['why'] for one in part.steps if one.get('why') and not one['title'].startswith(INDETERMINATE)]
    return [step(title, equal(left, *shown), reasons[0] if reasons else '')]


def _waves_that_meet(f, way, board, moves):
    """sen A − sen B, whose angles come together: 2·cos((A + B)/2)·sen((A − B)/2)."""
    if not f.is_Add or len(f.args) != 2:
        return None
    (scale, one), (opposite, other) = (term.as_coeff_Mul() for term in f.args)
    if scale != -opposite or one.func != other.func or one.func not in (sin, cos):
        return None
    a, b = one.args[0], other.args[0]
    part = Board(way.lim_of(a - b))
    if _solve(a - b, way, part, moves) != 0:
        return None
    board.steps += part.steps
    mean, half = L((a + b) / 2), rf'\sin\left({L((a - b) / 2)}\right)'
    wave = rf'\cos\left({mean}\right)' if one.func is sin else rf'-\sin\left({mean}\right)'
    board.on('Pasar a producto', way.lim(L(2 * abs(scale)) + wave + half, True))
    board.on('Teorema del emparedado', '0', why='Un factor está acotado y el otro tiende a 0.')
    return S.Zero


def _exponential(f, way, board, form, moves):
    """f^g through the exponential: e^L, with L the limit of g·(f − 1) or of g·ln f."""
    base, power = f.as_base_exp()
    whole = board.left or way.lim_of(f)
    board.left = ''
    if form == '1^∞':
        inside = power * (base - 1)
        title, why = 'Pasar a exponencial', 'Con 1^∞, el límite de f^g es e^L, donde L es el límite de g·(f − 1).'
        # A bracket behind a function would be read as its argument: tan x (1 − x).
        factors = (base - 1, power) if power.has(TrigonometricFunction, log) else (power, base - 1)
        first, second = map(factor_latex, factors)
        shown = first + (second if second.startswith(r'\left') else rf'\cdot {second}')
    else:
        inside = power * log(base)
        title, why = 'Pasar a exponencial', 'f^g = e^(g·ln f), y basta con hallar el límite L del exponente.'
        shown = L(inside)
    board.steps.append(step(title, rows(f'{whole} = e^L', f'L = {way.lim(shown)}'), why))
    simple = together(inside) if form == '1^∞' else inside
    if simple.is_rational_function(way.x):
        simple = cancel(simple)
        value = rational_limit(simple, way)
        if value is not None:
            board.steps.append(
                step(
                    'Calcular el exponente',
                    equal('L', way.lim_of(simple), L(value)) if simple.has(way.x) else equal('L', L(value)),
                )
            )
    else:
        value = None
    if value is None:
        part = Board('L')
        value = _solve(simple, way, part, moves)
        if value is None or value is nan:
            return None
        board.steps += part.steps
    outcome = exp(value) if value.is_finite else (S.Infinity if value > 0 else S.Zero)
    board.aside(
        'Volver al límite', whole, *([f'e^{{{L(value)}}}'] if L(outcome) != f'e^{{{L(value)}}}' else []), L(outcome)
    )
    return outcome


def _inside(f, where, way, board, moves):
    """An indeterminate part inside a continuous function, or a term of a sum: its own limit first."""
    if (f.is_Function or isinstance(f, exp) or f.is_Pow and not f.exp.has(way.x)) and len(f.args) < 3:
        inner = f.args[0]
        whole = board.left or way.lim_of(f)
        board.left = ''
        part = Board(way.lim_of(inner))
        value = _solve(inner, way, part, moves)
        if value is None or value is nan:
            return None
        part.steps = [one for one in part.steps if not one['title'].startswith(INDETERMINATE)] or part.steps
        dummy = Symbol('u', real=True)
        try:
            outcome = tends(f.subs(inner, dummy), Way(dummy, value))
        except Open:
            return None
        board.steps += part.steps
        board.aside('Volver a la función', whole, L(outcome), why='Es continua: el límite entra en ella.')
        return outcome
    if f.is_Add and f.is_rational_function(way.x) is False:
        parts = [term for term in f.args if term.has(where)]
        others = f - Add(*parts)
        if len(parts) != 1 or others == 0:
            return None
        try:
            rest = tends(others, way)
        except Open:
            return None
        if not rest.is_finite or isinstance(rest, AccumBounds):
            return None
        whole = board.left or way.lim_of(f)
        part = Board(way.lim_of(parts[0]))
        value = _solve(parts[0], way, part, moves)
        if value is None or value is nan:
            return None
        board.left = ''
        board.steps += [one for one in part.steps if not one['title'].startswith(INDETERMINATE)]
        board.aside('Sumar los límites', whole, L(rest + value), why='El límite de una suma es la suma de los límites.')
        return rest + value
    return None
