"""Taylor polynomials, with the derivatives at the centre."""

from sympy import Add, PoleError, S, Symbol, diff, factorial, fraction, nan, oo, together

from tv_board import equal
from tv_core import UserError, parse, result, simplest, spoken, step, sym, to_text, typed_latex, value_at, variable_of, whole_number
from tv_core import to_latex as L
from tv_patience import within
from tv_power_series import NoSeries, laurent

DEGREE = 5
MOST = 30
SHOWN_SINGLY = 5  # up to this degree every derivative has a step of its own


def op_series(request):
    """The series of `expr` in `var` around `point` up to the power `order`."""
    text = request.get('expr') or ''
    names = {str(variable): variable for variable in [variable_of(request)] if request.get('var')}
    f = parse(text, names)
    if not hasattr(f, 'is_Add') or f.is_Relational or getattr(f, 'is_Matrix', False):
        raise UserError('Escribe una función, como sin(x).')
    x = variable_of(request, f)
    a, n = parse(request.get('point') or '0'), _degree(request.get('order'))
    shown = rf'{typed_latex(text, names)},\quad {L(x)}\to {L(a)}'
    if a.has(x) or not a.is_extended_real:
        raise UserError('El centro debe ser un número real.')
    if a.is_infinite:
        return _at_infinity(f, x, a, n, shown)
    try:
        order, coefficients = laurent(f, x, a, n)
    except NoSeries:
        return _by_sympy(f, x, a, n, shown)
    terms = [(order + k, coefficient) for k, coefficient in enumerate(coefficients) if coefficient != 0]
    latex, text = written(terms, x, a)
    value = Add(*(coefficient * (x - a) ** power for power, coefficient in terms))
    steps = _laurent_steps(f, x, a, n, latex) if order < 0 else _taylor_steps(f, x, a, n, coefficients, latex)
    warnings = []
    if order < 0:
        warnings.append(
            f'La función no está definida en {x} = {spoken(a)}: es un desarrollo de Laurent, con potencias negativas.'
        )
    if strays(f, value, x, a, n):
        raise UserError('Los valores cerca del centro no confirman el desarrollo que encontré.')
    return result(
        value,
        latex=latex,
        text=text,
        numeric=None if value.is_number else False,
        inputLatex=shown,
        steps=steps,
        warnings=warnings,
    )


def _degree(order):
    if order in (None, ''):
        return DEGREE
    n = whole_number(order, 'El orden')
    if not 0 <= n <= MOST:
        raise UserError(f'El orden debe estar entre 0 y {MOST}.')
    return n


def written(terms, x, a):
    """LaTeX and plain text of Σ c (x − a)^power in rising powers, not expanded."""
    in_latex = x if a == 0 else Symbol(rf'{{\left({L(x - a)}\right)}}')
    in_text = x if a == 0 else Symbol(f'({to_text(x - a)})')
    latex = text = ''
    for power, coefficient in terms:
        minus = coefficient.could_extract_minus_sign()
        size = -coefficient if minus else coefficient
        for_latex, for_text = L(size * in_latex**power), to_text(size * in_text**power)
        if size.is_Add and power == 0 and (minus or latex):
            for_latex, for_text = rf'\left({for_latex}\right)', f'({for_text})'
        latex += (' - ' if latex else '-') + for_latex if minus else (' + ' if latex else '') + for_latex
        text += (' - ' if text else '-') + for_text if minus else (' + ' if text else '') + for_text
    return latex or '0', text or '0'


def _taylor_steps(f, x, a, n, coefficients, latex):
    centre = L(a)
    power = L(x) if a == 0 else rf'({L(x - a)})'
    steps = [
        step(
            'Fórmula',
            equal(f'T_{{{n}}}({L(x)})', rf'\sum_{{k=0}}^{{{n}}}\frac{{f^{{(k)}}({centre})}}{{k!}}{power}^k'),
            'Cada coeficiente iguala la derivada k-ésima de f en el centro.',
        )
    ]
    derivatives, g = [], f
    for _ in range(n + 1 if n <= SHOWN_SINGLY else 0):
        derivatives.append(g)
        g = simplest(diff(g, x))
    gap = not f.subs(x, a).is_finite and not a.free_symbols
    if gap:
        steps = [
            step(
                'Serie del cociente',
                L(f),
                f'f no está definida en {spoken(a)}, pero tiene límite: se dividen las series de arriba y de abajo.',
            )
        ]
    elif n <= SHOWN_SINGLY and all(len(L(derivative)) < 90 for derivative in derivatives):
        for k, derivative in enumerate(derivatives):
            if derivative == 0:
                steps.append(
                    step(f'Desde k = {k}', rf'f^{{({k})}}({L(x)}) = 0', 'Las derivadas siguientes también son 0.')
                )
                break
            mark = "'" * k if k < 4 else f'^{{({k})}}'
            steps.append(
                step(
                    f'k = {k}',
                    rf'f{mark}({L(x)}) = {L(derivative)},\quad \frac{{f{mark}({centre})}}{{{k}!}} = {L(coefficients[k])}',
                )
            )
    else:
        rows = r'\\ '.join(
            f'{k} & {L(coefficient * factorial(k))} & {L(coefficient)}'
            for k, coefficient in enumerate(coefficients[: n + 1])
        )
        steps.append(
            step(
                'Derivadas en el centro',
                rf'\begin{{array}}{{c|c|c}}k & f^{{(k)}}({centre}) & \frac{{f^{{(k)}}({centre})}}{{k!}}\\ \hline {rows}\end{{array}}',
                'Se deriva una y otra vez, y cada derivada se evalúa en el centro.',
            )
        )
    reason = (
        ''
        if a == 0
        else f'No se desarrolla: en potencias de {spoken(x - a)} se ve qué aporta cada término cerca de {spoken(a)}.'
    )
    steps.append(step('Polinomio de Taylor', equal(f'T_{{{n}}}({L(x)})', latex), reason))
    return steps


def _laurent_steps(f, x, a, n, latex):
    above, below = fraction(together(f))
    steps = []
    for part, name in ((above, 'Desarrollar arriba'), (below, 'Desarrollar abajo')):
        if not part.is_polynomial(x):
            _, coefficients = laurent(part, x, a, min(n, 4) + 2)
            shown, _ = written([(k, c) for k, c in enumerate(coefficients) if c != 0], x, a)
            steps.append(step(name, rf'{L(part)} = {shown} + \cdots'))
    steps.append(
        step(
            'Dividir las series',
            equal(L(f), latex) if len(latex) < 60 else latex,
            'Se ordena de menor a mayor potencia y se divide término a término.',
        )
    )
    return steps


def _at_infinity(f, x, a, n, shown):
    turned = f.subs(x, 1 / x)
    try:
        order, coefficients = laurent(turned, x, S.Zero, n)
    except NoSeries:
        return _by_sympy(f, x, a, n, shown)
    terms = [(-(order + k), coefficient) for k, coefficient in enumerate(coefficients) if coefficient != 0]
    latex, text = written(terms, x, S.Zero)
    value = Add(*(coefficient * x**power for power, coefficient in terms))
    steps = [
        step(
            f'Cambio {x} = 1/t',
            rf'f\left(\frac{{1}}{{t}}\right) = {L(together(turned).subs(x, sym("t")))}',
            f'Cuando {x} tiende a ∞, t tiende a 0, y ahí se puede desarrollar.',
        ),
        step('Desarrollo', latex, f'Se vuelve a {x} cambiando t por 1/{x}.'),
    ]
    return result(value, latex=latex, text=text, numeric=False, inputLatex=shown, steps=steps)


def _by_sympy(f, x, a, n, shown):
    """Fractional powers, logarithms: SymPy's series, when it has one."""
    try:
        found = within(5, lambda: f.series(x, a, n + 1).removeO())
    except (
        PoleError,
        NotImplementedError,
        ValueError,
        TypeError,
        AttributeError,
        RecursionError,
        NameError,
        ZeroDivisionError,
    ):
        found = None
    wrong = found is None or found == f or found.has(nan, oo) or found.is_real is False
    if wrong or a.is_finite and strays(f, found, x, a, n):
        raise UserError(f'La función no tiene polinomio de Taylor en {x} = {spoken(a)}: ahí no es derivable.')
    warnings = ['No es un polinomio de Taylor: aparecen potencias fraccionarias, negativas o logaritmos.']
    if found.is_polynomial(x):
        warnings = [f'Es una aproximación cerca de {x} = {spoken(a)}: ahí no sirve la fórmula de Taylor.']
    latex = L(found)
    return result(
        found,
        latex=latex,
        numeric=False,
        inputLatex=shown,
        warnings=warnings,
        steps=[
            step(
                'Resultado sin deducción',
                latex,
                'La función no es derivable en el centro: no sirve la fórmula de Taylor.',
            ),
        ],
    )


def strays(f, value, x, a, n):
    """Whether f and its series part faster than the first missing term allows."""
    if (f.free_symbols | value.free_symbols) - {x} or a.free_symbols:
        return False
    for side in (1, -1):
        gaps = []
        for h in (0.01, 0.002):
            point = {x: float(a) + side * h}
            left, right = value_at(f, point), value_at(value, point)
            if left is None or right is None:
                break
            gaps.append(abs(left - right) / max(1, abs(left)))
        if len(gaps) == 2 and gaps[1] > 1e-9 and gaps[1] > 3 * gaps[0] * 0.2 ** min(n + 1, 3):
            return True
    return False
