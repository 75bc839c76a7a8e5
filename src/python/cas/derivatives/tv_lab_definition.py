"""The derivative by its definition: the limit of the difference quotient, worked out without the rules that it proves."""

from dataclasses import dataclass

import sympy as sp
from sympy import S, nan

from tv_board import Board, equal
from tv_by_derivatives import LHOPITAL
from tv_calc_lab_base import mark, section
from tv_core import result, same_value, step
from tv_core import to_latex as L
from tv_forms import fraction
from tv_function import STEP, Function, checked_derivative, number_of
from tv_lab_tangents import MISSING, sides_told
from tv_limit_evidence import checked_limit
from tv_limit_values import Way
from tv_lines import around, drawn_line, factor_latex, less
from tv_patience import within
from tv_spans import is_, said, shown

LIMIT = r'\lim_{h\to 0}'
# In braces it is written after x, as in x + h.
H = sp.Symbol('{h}', real=True)
DEEPEST = 3


def op_diff_def(request):
    """f′(x) as the limit of the difference quotient; with `point`, f′ there."""
    function = Function(request)
    if request.get('point'):
        return _defined_at(function, number_of(request, 'point', 'el punto'))
    f, x, found = function.f, function.x, function.derived()[0]
    whole = [term for term in sp.Add.make_args(f) if term.is_rational_function(x)]
    terms = [sp.Add(*whole)] * bool(whole) + [term for term in sp.Add.make_args(f) if term not in whole]
    definition = step(
        'Definición',
        rf"f'(x) = {LIMIT}\frac{{f(x+h)-f(x)}}{{h}}",
        'El cociente es la pendiente de una secante; su límite, la de la tangente.',
    )
    worked = [_worked(term, _Secant(x, x)) for term in terms]
    if len(terms) == 1:
        sections = [section('Pasos', [definition, *worked[0], step('Derivada', equal("f'(x)", L(found)))])]
    else:
        sections = [
            section('Definición', [definition]),
            *(section(f'Término {said(term)}', steps) for term, steps in zip(terms, worked)),
            section('Suma', [step('Sumar los límites', equal("f'(x)", L(found)))]),
        ]
    plot = {'curves': [function.curve(), function.curve("f'", 'd1', 1)], 'xrange': [-4, 4]}
    return result(found, latex=equal("f'(x)", L(found)), numeric=False, sections=sections, plot=plot)


def _defined_at(function, a):
    height, asked = function.needed_value(a), rf"f'\left({shown(a)}\right)"
    steps = [step('Definición', equal(asked, rf'{LIMIT}\frac{{f({L(a)}+h)-f({L(a)})}}{{h}}'))]
    m = function.slope(a)
    latex = rf'{asked}\ {MISSING}' if m is None else f'{asked} {is_(m)}'
    plot = {'curves': [function.curve()], 'points': [mark(a, height, 'pt', 'P')], 'xrange': around(a)}
    if m is None:
        moved = L(function.f.subs(function.x, a + STEP))
        steps.append(step('Sustituir', equal('', rf'{LIMIT}\frac{{{less(moved, height)}}}{{h}}')))
        steps += [sides_told(a, function.slopes(a))[1], step('Derivada en el punto', latex)]
        return result(nan, text='undefined', latex=latex, numeric=False, steps=steps, plot=plot)
    steps += [*_worked(function.f, _Secant(function.x, a), m), step('Derivada en el punto', latex)]
    return result(m, latex=latex, steps=steps, plot={**plot, **drawn_line(a, height, m)})


@dataclass(frozen=True)
class _Secant:
    """The two places of the difference quotient: x and x + h, or a number and its neighbour."""

    x: sp.Symbol
    start: sp.Expr

    def still(self, g):
        return g.subs(self.x, self.start)

    def moved(self, g):
        # A polynomial keeps (x + h)² in its first line.
        place = sp.Symbol(rf'{{\left({L(self.start)}+h\right)}}') if g.is_polynomial(self.x) else self.start + H
        return g.subs(self.x, place)

    def change(self, g):
        return sp.factor(sp.together(g.subs(self.x, self.start + H) - self.still(g)))

    def quotient(self, g):
        return rf'\frac{{{less(L(self.moved(g)), self.still(g))}}}{{h}}'


@dataclass(frozen=True)
class _Path:
    """From a difference quotient to its limit: (title, formula, reason) of each form, the parts whose own quotients it
    needs, and how the last move is told."""

    forms: tuple
    parts: tuple = ()
    last: tuple = ('Hacer h = 0', '')


def _worked(g, secant, wanted=None):
    """The steps from the difference quotient of g to its limit."""
    value = checked_derivative(g, secant.x)[0] if wanted is None else wanted
    board = Board('')
    board.on('Sustituir', LIMIT + secant.quotient(g))
    path = _path(g, secant)
    asides = path and _asides(path, secant, DEEPEST)
    if asides is not None:
        for title, form, why in path.forms:
            board.on(title, LIMIT + (rf'\left({form}\right)' if form.startswith('-') else f' {form}'), why=why)
        board.steps += asides
        board.on(path.last[0], L(value), why=path.last[1])
        return board.steps
    if wanted is not None:
        limit = (g.subs(secant.x, secant.start + STEP) - secant.still(g)) / STEP
        found, told = within(3, lambda: checked_limit(limit, Way(STEP, S.Zero)), (None, []))
        if found is not None and same_value(found, value) and not any(line['title'] == LHOPITAL for line in told):
            return [*board.steps, *told]
    why = 'No encontré cómo hallar este límite desde la definición: se usan las reglas de derivación.'
    board.on('Con las reglas de derivación', L(value), why=why)
    return board.steps


def _asides(path, secant, depth):
    """The limits of the quotients of its parts, each in one line; None when one of them is not reached."""
    steps = []
    for part in path.parts:
        if part.is_polynomial(secant.x) and sp.degree(part, secant.x) < 2:
            continue
        inner = _path(part, secant) if depth else None
        before = inner and _asides(inner, secant, depth - 1)
        if before is None:
            return None
        value = secant.still(checked_derivative(part, secant.x)[0])
        line = equal(*(LIMIT + form for form in [secant.quotient(part), *(form for _, form, _ in inner.forms)]), L(value))
        why = inner.last[1] or next((why for _, _, why in inner.forms if why), '')
        steps += [*before, step(f'Cociente de {said(part)}'[:32], line, why)]
    return steps


def _path(g, secant):
    """The first way that suits g, with a constant factor kept in front."""
    if g.is_rational_function(secant.x):
        return _rational(g, secant)
    factor, g = g.as_independent(secant.x, as_Add=False)
    path = next((path for way in _WAYS if (path := way(_in_basic_functions(g, secant.x), secant))), None)
    if path is None or factor == 1:
        return path
    forms = ((title, _beside(factor_latex(factor), form), why) for title, form, why in path.forms)
    return _Path(tuple(forms), path.parts, path.last)


def _in_basic_functions(g, x):
    """sec u is 1/cos u, senh u is made of exponentials, and uᵛ is e^(v·ln u)."""
    g = g.replace(sp.sec, lambda u: 1 / sp.cos(u)).replace(sp.csc, lambda u: 1 / sp.sin(u))
    g = g.replace(sp.cot, lambda u: sp.cos(u) / sp.sin(u)).rewrite((sp.sinh, sp.cosh, sp.tanh), sp.exp)
    return g.replace(
        lambda part: part.is_Pow and part.base.has(x) and part.exp.has(x),
        lambda part: sp.exp(part.exp * sp.log(part.base), evaluate=False),
    )


def _beside(*factors):
    """LaTeX of a product; a 1 is not written."""
    return r'\,'.join(factor for factor in factors if factor != '1') or '1'


def _rational(g, secant):
    change = secant.change(g)
    left = sp.cancel(change / H)
    is_polynomial = g.is_polynomial(secant.x)
    left, change = (sp.expand(left), sp.expand(change)) if is_polynomial else (sp.factor(left), change)
    return _Path(
        (
            ('Operar el numerador', rf'\frac{{{L(change)}}}{{h}}', 'Lo que no lleva h se cancela.'),
            (
                'Simplificar h',
                rf'\left({L(left)}\right)' if left.is_Add else L(left),
                'h se acerca a 0 sin valer 0: se puede dividir entre h.',
            ),
        )
    )


def _root(g, secant):
    """√u, ∛u, u√u and |u|: with aⁿ − bⁿ the roots and bars above disappear."""
    is_root = g.is_Pow and g.exp.is_Rational and g.exp > 0 and g.exp.q in (2, 3)
    if not is_root and not isinstance(g, sp.Abs):
        return None
    n, inner = (g.exp.q, g.base**g.exp.p) if is_root else (2, g.args[0] ** 2)
    a, b = g.subs(secant.x, secant.start + H), secant.still(g)
    below = a + b if n == 2 else a**2 + a * b + b**2
    title, why = (
        ('Multiplicar por el conjugado', '(a − b)(a + b) = a² − b².')
        if n == 2
        else ('Usar a³ − b³', '(a − b)(a² + ab + b²) = a³ − b³.')
    )
    if not inner.is_rational_function(secant.x):
        form = rf'\left({secant.quotient(inner)}\cdot\frac{{1}}{{{L(below)}}}\right)'
        return _Path(((title, form, why),), (inner,))
    change = secant.change(inner)
    first = rf'\frac{{{L(change)}}}{{h\left({L(below)}\right)}}'
    return _Path(((title, first, why), ('Simplificar h', L(sp.cancel(change / H) / below), '')))


SINE = 'sen t / t tiende a 1 cuando t tiende a 0.'


@dataclass(frozen=True)
class _Known:
    """A difference f(A) − f(B) as `outside`·`small`, where small/`inside` tends to a known number."""

    title: str
    outside: sp.Expr
    small: sp.Expr
    inside: sp.Expr
    why: str
    known: str = SINE


def _of_sine(A, B, gap):
    why = 'sen A − sen B = 2·cos((A+B)/2)·sen((A−B)/2).'
    return _Known('Diferencia de senos', 2 * sp.cos(_middle(A, B)), sp.sin(gap / 2), gap / 2, why)


def _of_cosine(A, B, gap):
    why = 'cos A − cos B = −2·sen((A+B)/2)·sen((A−B)/2).'
    return _Known('Diferencia de cosenos', -2 * sp.sin(_middle(A, B)), sp.sin(gap / 2), gap / 2, why)


def _of_tangent(A, B, gap):
    outside, why = 1 / (sp.cos(A) * sp.cos(B)), 'tan A − tan B = sen(A − B)/(cos A·cos B).'
    return _Known('Diferencia de tangentes', outside, sp.sin(gap), gap, why)


def _of_arctangent(A, B, gap):
    inside, why = sp.factor(gap / (1 + A * B)), 'Es el ángulo cuya tangente es (A − B)/(1 + A·B).'
    known = 'arctan t / t tiende a 1 cuando t tiende a 0.'
    return _Known('Diferencia de arcotangentes', S.One, sp.atan(inside), inside, why, known)


def _of_logarithm(_, B, gap):
    inside = sp.factor(gap / B) if gap.is_rational_function() else gap / B
    known = 'ln(1 + t)/t tiende a 1 cuando t tiende a 0.'
    return _Known('Juntar los logaritmos', S.One, sp.log(1 + inside), inside, 'ln A − ln B = ln(A/B).', known)


def _of_power(base):
    def of_power(_, B, gap):
        known = f'({said(base)}ᵗ − 1)/t tiende a ln {said(base)} cuando t tiende a 0.'
        if base == S.Exp1:
            known = '(eᵗ − 1)/t tiende a 1 cuando t tiende a 0.'
        return _Known('Sacar factor común', base**B, base**gap - 1, gap, '', known)

    return of_power


def _middle(A, B):
    return sp.factor_terms(sp.expand((A + B) / 2))


_DIFFERENCES = {
    sp.sin: _of_sine,
    sp.cos: _of_cosine,
    sp.tan: _of_tangent,
    sp.atan: _of_arctangent,
    sp.log: _of_logarithm,
    sp.exp: _of_power(S.Exp1),
}


def _notable(g, secant):
    """Sine, cosine, tangent, exponentials and logarithms of u."""
    is_power = g.is_Pow and not g.base.has(secant.x)
    difference = _of_power(g.base) if is_power else _DIFFERENCES.get(g.func)
    if difference is None:
        return None
    u = g.exp if is_power else g.args[0]
    there, here = u.subs(secant.x, secant.start + H), secant.still(u)
    is_plain = u.is_rational_function(secant.x)
    gap = secant.change(u) if is_plain else there - here
    told = difference(there, here, gap)
    front = '' if told.outside == 1 else rf'{factor_latex(told.outside)}\cdot'
    first = told.title, rf'{front}\frac{{{L(told.small)}}}{{h}}', told.why
    if is_plain:
        return _Path((first,), last=('Límite notable', told.known))
    share = factor_latex(told.inside / gap) if told.inside != gap else ''
    split = rf'{front}\frac{{{L(told.small)}}}{{{L(told.inside)}}}\cdot{share}{secant.quotient(u)}'
    return _Path((first, ('Separar el cociente de dentro', split, told.known)), (u,))


def _quotient(g, secant):
    """u/v over one denominator."""
    above, below = fraction(g)
    if not below.has(secant.x):
        return None
    here = factor_latex(secant.still(below))
    both = _beside(factor_latex(below.subs(secant.x, secant.start + H)), here)
    if not above.has(secant.x):
        front = '-' if above == 1 else f'-{factor_latex(above)}'
        form = rf'\left({front}{secant.quotient(below)}\cdot\frac{{1}}{{{both}}}\right)'
        return _Path((('Denominador común', form, '1/A − 1/B = −(A − B)/(A·B).'),), (below,))
    still = factor_latex(secant.still(above))
    top = f'{_beside(secant.quotient(above), here)} - {_beside(still, secant.quotient(below))}'
    why = 'Arriba se resta y se suma u(x)·v(x): queda un cociente de u y otro de v.'
    return _Path((('Denominador común', rf'\frac{{{top}}}{{{both}}}', why),), (above, below))


def _power(g, secant):
    """u² and u³, by the difference of squares or cubes."""
    if not (g.is_Pow and g.exp in (2, 3)):
        return None
    a, b = g.base.subs(secant.x, secant.start + H), secant.still(g.base)
    title, beside, why = (
        ('Diferencia de cuadrados', a + b, 'a² − b² = (a − b)(a + b).')
        if g.exp == 2
        else ('Diferencia de cubos', a**2 + a * b + b**2, 'a³ − b³ = (a − b)(a² + ab + b²).')
    )
    return _Path(((title, rf'{secant.quotient(g.base)}\left({L(beside)}\right)', why),), (g.base,))


def _product(g, secant):
    if not g.is_Mul:
        return None
    rational = sp.Mul(*(part for part in g.args if part.is_rational_function(secant.x)))
    u, v = (rational, g / rational) if rational != 1 else (g.args[0], g / g.args[0])
    after, before = factor_latex(v.subs(secant.x, secant.start + H)), factor_latex(secant.still(u))
    form = rf'\left({_beside(secant.quotient(u), after)} + {_beside(before, secant.quotient(v))}\right)'
    return _Path((('Sumar y restar', form, 'Se suma y se resta u(x)·v(x+h): queda un cociente de cada factor.'),), (u, v))


def _sum(g, secant):
    if not g.is_Add:
        return None
    form = ' + '.join(secant.quotient(part) for part in g.args)
    return _Path((('Separar los sumandos', rf'\left({form}\right)', ''),), g.args)


_WAYS = (_root, _notable, _quotient, _power, _product, _sum)
