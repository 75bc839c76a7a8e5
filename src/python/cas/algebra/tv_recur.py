"""The operation `discrete`: linear recurrences, and generating functions both ways."""

import re
from dataclasses import dataclass

import sympy as sp
from sympy import Add, Mul, Pow, S, cos, sin

from tv_board import rows
from tv_core import UserError, parse, result, simplest, split_top, spoken, step, sym, to_latex as L, to_text
from tv_foreign_text import UNFIT
from tv_polynomials import polynomial_way
from tv_solutions import Unknown, equation, listed

LETTERS = 'ABDFGHKM'
HIGHEST_ORDER = 6
SHOWN_TERMS = 8


def op_discrete(request):
    """`sub`: recurrence (`expr`: the recurrence with its first terms) or genfunc (`expr`: aₙ in n, or G in x)."""
    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Herramienta de matemática discreta desconocida: {sub}')
    return SUBS[sub](request)


@dataclass
class Recurrence:
    """a(n + k) + c₍k₋₁₎·a(n + k − 1) + … = g(n), with the terms that are given."""

    name: str
    n: sp.Symbol
    coefficients: list  # of a(n), a(n + 1), …, a(n + k); the last is 1
    g: sp.Expr
    given: dict  # index → value
    shift: int  # how far the typed indices were moved

    @property
    def order(self):
        return len(self.coefficients) - 1

    def terms(self, count):
        """The first terms from the given ones on, worked out one by one."""
        start = min(self.given)
        values = dict(self.given)
        while len(values) < count:
            at = max(values) + 1 - self.order
            if any(at + k not in values for k in range(self.order)):
                return None
            index = {self.n: at}
            values[at + self.order] = sp.nsimplify(
                self.g.subs(index) - sum(c.subs(index) * values[at + k] for k, c in enumerate(self.coefficients[:-1]))
            )
        return [(start + i, values[start + i]) for i in range(count)]


def read_recurrence(text, ics=''):
    """a(n) = a(n-1) + a(n-2), a(0) = 0, a(1) = 1."""
    pieces = split_top(text) + split_top(ics)
    called = re.search(r'\b([A-Za-z])\s*(?:\(|_\{?\(?)\s*([a-z])\s*[-+)}\d]*', pieces[0] if pieces else '')
    if not called:
        raise UserError('Escribe una recurrencia, como a(n) = a(n-1) + a(n-2), a(0) = 0, a(1) = 1.')
    name, index = called.groups()
    n = sp.Symbol(index, integer=True)
    term = sp.Function(name)
    built, given = None, {}
    for piece in pieces:
        piece = re.sub(
            rf'\b{name}_(?:\{{([^{{}}]*)\}}|\(([^()]*)\)|(\w+))',
            lambda found: f'{name}({next(filter(None, found.groups()))})',
            piece,
        )
        relation = parse(piece, {name: lambda *at: term(*at), index: n})
        if not isinstance(relation, sp.Eq):
            raise UserError('Cada parte debe ser una igualdad, como a(0) = 1.')
        if isinstance(relation.lhs, term) and relation.lhs.args[0].is_Integer:
            given[int(relation.lhs.args[0])] = relation.rhs
        elif built is None:
            built = relation.lhs - relation.rhs
        else:
            raise UserError('Escribe una sola recurrencia, y después los términos iniciales.')
    if built is None:
        raise UserError('Falta la recurrencia: solo hay términos iniciales.')
    used = sorted(built.atoms(term), key=lambda part: sp.expand(part.args[0] - n))
    offsets = [sp.expand(part.args[0] - n) for part in used]
    if not offsets or not all(offset.is_Integer for offset in offsets) or len(offsets) < 2:
        raise UserError(f'Los índices deben ser como {index}, {index} − 1 o {index} + 2.')
    low, high = int(offsets[0]), int(offsets[-1])
    if high - low > HIGHEST_ORDER:
        raise UserError(f'El orden de la recurrencia es demasiado alto: el máximo es {HIGHEST_ORDER}.')
    slots = {part: sp.Dummy() for part in used}
    flat = sp.expand(built.subs(slots))
    if not flat.is_polynomial(*slots.values()) or sp.Poly(flat, *slots.values()).total_degree() > 1:
        raise UserError('Solo se resuelven recurrencias lineales: sin productos ni potencias de los términos.')
    by_offset = {int(offset): flat.coeff(slots[part], 1) for offset, part in zip(offsets, used)}
    head = by_offset[high]
    coefficients = [sp.cancel((by_offset.get(low + k, S.Zero) / head).subs(n, n - low)) for k in range(high - low + 1)]
    g = sp.expand((-flat.subs({slot: 0 for slot in slots.values()}) / head).subs(n, n - low))
    return Recurrence(name, n, coefficients, g, given, -low)


# --- recurrences ---------------------------------------------------------------------------------------------------


def _op_recurrence(request):
    text, ics = str(request.get('expr') or ''), str(request.get('ics') or '')
    problem = read_recurrence(text, ics)
    n, k = problem.n, problem.order
    typed = _typed(problem)
    if any(c.has(n) for c in problem.coefficients):
        return _by_products(problem, typed)
    r = sym('r', True)
    characteristic = Add(*(c * r**i for i, c in enumerate(problem.coefficients)))
    roots = _roots(characteristic, r)
    shown_roots = r',\quad '.join(
        equation(r, root) + (r'\ \text{(doble)}' if times == 2 else rf'\ \text{{({times} veces)}}' if times > 2 else '')
        for root, times in roots.items()
    )
    steps = [
        step(
            'Ecuación característica',
            equation(characteristic),
            f'Se prueba {problem.name}ₙ = rⁿ y se divide entre la menor potencia de r.',
        ),
        step('Hallar las raíces', shown_roots),
    ]
    letters = [sym(f'C_{i + 1}') for i in range(k)]
    basis = _basis(roots, n)
    general = Add(*(letter * part for letter, part in zip(letters, basis)))
    name = f'{problem.name}_n' if n.name == 'n' else rf'{problem.name}_{{{n}}}'
    repeated = any(times > 1 for times in roots.values())
    if problem.g != 0:
        steps.append(
            step(
                'Solución homogénea',
                f'{name}^{{(h)}} = {L(general)}',
                f'Una raíz repetida da también términos multiplicados por {n}.' if repeated else None,
            )
        )
        particular = _particular(problem, roots, steps, name)
        general += particular
    steps.append(
        step(
            'Solución general',
            f'{name} = {L(general)}',
            f'Una raíz repetida da también términos multiplicados por {n}.' if repeated and problem.g == 0 else None,
        )
    )
    warnings = (
        ['Las raíces de la ecuación característica son valores aproximados.']
        if any(root.has(sp.Float) for root in roots)
        else []
    )
    if problem.given:
        if len(problem.given) < k:
            warnings.append(f'Faltan términos iniciales: hacen falta {k}.')
        equations = [general.subs(n, at) - value for at, value in sorted(problem.given.items())]
        solved = sp.linsolve(equations, *letters)
        if not solved:
            raise UserError('Los términos iniciales no son compatibles con la recurrencia.')
        values = {letter: sp.radsimp(simplest(sp.expand(value))) for letter, value in zip(letters, next(iter(solved)))}
        lines = [equation(sp.expand(general.subs(n, at)), value) for at, value in sorted(problem.given.items())]
        answers = r',\quad '.join(equation(letter, value) for letter, value in values.items() if value != letter)
        steps.append(step('Constantes', rows(*dict.fromkeys([*lines, answers])), 'Se imponen los términos iniciales.'))
        general = Add(*(_neat(values[letter] * part) for letter, part in zip(letters, basis))) + (
            general - Add(*(letter * part for letter, part in zip(letters, basis)))
        ).subs(values)
        _check(problem, general)
    latex = f'{name} = {L(general)}'
    if steps[-1]['latex'] != latex:
        steps.append(step('Solución', latex))
    return result(
        general, latex=latex, text=to_text(general), numeric=False, inputLatex=typed, steps=steps, warnings=warnings
    )


def _typed(problem):
    name, n = problem.name, problem.n
    terms = []
    for i, c in reversed(list(enumerate(problem.coefficients[:-1]))):
        if c == 0:
            continue
        place = f'{name}_{{{L(n + i - problem.order)}}}'
        size = {1: '', -1: ''}.get(c, L(abs(c)) + r'\,' if c.is_number else rf'\left({L(-c)}\right)')
        terms.append(('+' if c.is_negative or not c.is_number else '-') + f' {size}{place}')
    g = problem.g.subs(n, n - problem.order)
    right = ' '.join(terms).removeprefix('+ ') + (
        '' if g == 0 else f' {L(sp.expand(g))}' if L(sp.expand(g)).startswith('-') else f' + {L(sp.expand(g))}'
    )
    given = ''.join(rf',\; {name}_{{{at}}} = {L(value)}' for at, value in sorted(problem.given.items()))
    return f'{name}_{{{L(n)}}} = {right}{given}'


def _roots(characteristic, r):
    found = {}
    for factor, times in sp.factor_list(characteristic, r)[1]:
        if factor.has(r):
            way = polynomial_way(factor, S.Zero, Unknown(r, True), brief=True)
            if way is None:
                raise UserError('No encontré las raíces de la ecuación característica.')
            for root in way.roots:
                found[root] = found.get(root, 0) + times
    return found


def _basis(roots, n):
    found, done = [], set()
    for root, times in roots.items():
        if root in done:
            continue
        for power in range(times):
            if root.is_real is False:
                size, angle = sp.simplify(sp.Abs(root)), abs(sp.arg(root))
                angle = angle.evalf(15) if root.has(sp.Float) else angle
                found += [n**power * size**n * cos(angle * n), n**power * size**n * sin(angle * n)]
            else:
                found.append(n**power * (S.One if root == 1 else Pow(root, n, evaluate=root != 0)))
        done.add(sp.conjugate(root))
    return found


def _neat(product):
    return sp.powsimp(product) if not product.has(sp.sqrt(5)) else product


def _particular(problem, roots, steps, name):
    """Undetermined coefficients for sums of polynomials times bⁿ."""
    n, groups = problem.n, {}
    for term in Add.make_args(sp.expand(sp.expand_power_exp(problem.g))):
        base, degree = S.One, 0
        for factor in Mul.make_args(term):
            b, power = factor.as_base_exp()
            if not factor.has(n):
                continue
            if b == n and power.is_Integer and power > 0:
                degree = int(power)
            elif not b.has(n) and sp.degree(power, n) == 1:
                base *= b ** power.coeff(n, 1)
            else:
                raise UserError(
                    'El término independiente debe ser un polinomio en n, una potencia como 2^n o sus productos.'
                )
        groups[base] = max(groups.get(base, 0), degree)
    names, guess, unknowns, resonance = iter(LETTERS), S.Zero, [], False
    for base, degree in groups.items():
        inner = S.Zero
        for power in range(degree, -1, -1):
            unknowns.append(sym(next(names)))
            inner += unknowns[-1] * n**power
        times = roots.get(base, 0)
        resonance |= times > 0
        guess += n**times * inner * (1 if base == 1 else base**n)
    steps.append(
        step(
            'Forma de la particular',
            f'{name}^{{(p)}} = {L(guess)}',
            (
                f'El término ya está en la homogénea, y por eso se multiplica por {n}.'
                if resonance
                else 'Se prueba la misma forma que tiene el término independiente.'
            ),
        )
    )
    difference = sp.expand(
        sp.expand_power_exp(
            sp.expand(Add(*(c * guess.subs(n, n + i) for i, c in enumerate(problem.coefficients))) - problem.g)
        )
    )
    parts = {}
    for term in Add.make_args(difference):
        factor, rest = term.as_independent(n, as_Add=False)
        parts[rest] = parts.get(rest, 0) + factor
    solved = sp.linsolve(list(parts.values()), *unknowns)
    if not solved:
        raise UserError('No encontré una solución particular.')
    values = dict(zip(unknowns, next(iter(solved))))
    steps.append(
        step(
            f'Hallar {listed([str(letter) for letter in unknowns])}',
            r',\quad '.join(equation(letter, value) for letter, value in values.items()),
            f'Se sustituye en la recurrencia, y la igualdad vale para todo {n}.',
        )
    )
    return sp.expand(guess.subs(values)) if len(unknowns) > 1 else guess.subs(values)


def _check(problem, formula):
    """Refuses a formula that differs from the terms worked out one by one."""
    terms = problem.terms(problem.order + 5)
    if terms is None or formula.free_symbols - {problem.n}:
        return
    for at, value in terms:
        here = formula.subs(problem.n, at)
        if abs(complex((here - value).evalf(20))) > 1e-8 * max(1, abs(complex(value.evalf()))):
            raise UserError(UNFIT)


def _by_products(problem, typed):
    """First order with coefficients that depend on n: a product of them."""
    n = problem.n
    if problem.order != 1 or problem.g != 0:
        raise UserError('Con coeficientes que dependen de n, solo se resuelve a(n) = f(n)·a(n-1).')
    ratio = sp.factor(-problem.coefficients[0])  # a(n+1) = ratio(n)·a(n)
    start = min(problem.given, default=0)
    first = problem.given.get(start, sym('C'))
    j = sp.Symbol('j', integer=True)
    product = sp.product(ratio.subs(n, j), (j, start, n - 1))
    if product.has(sp.Product):
        raise UserError('No encontré una fórmula para el producto de los coeficientes.')
    formula = sp.combsimp(sp.gammasimp(product.rewrite(sp.gamma))).rewrite(sp.factorial) * first
    formula = sp.simplify(formula)
    if problem.given:
        _check(problem, formula)
    name = f'{problem.name}_{{{L(n)}}}'
    steps = [
        step(
            'Aplicar la regla hasta el principio',
            rf'{name} = {L(first)} \prod_{{j={start}}}^{{{L(n - 1)}}} '
            rf'{L(ratio.subs(n, j)) if not ratio.is_Add else "(" + L(ratio.subs(n, j)) + ")"}',
            'Cada término es el anterior por un factor: todos los factores se acumulan.',
        ),
        step('Calcular el producto', f'{name} = {L(formula)}'),
    ]
    return result(
        formula,
        latex=f'{name} = {L(formula)}',
        numeric=False,
        inputLatex=typed,
        steps=steps,
    )


# --- generating functions ------------------------------------------------------------------------------------------


def _op_generating(request):
    text = str(request.get('expr') or '')
    if re.search(r'\b[A-Za-z]\s*\(\s*n\b', text) and '=' in text:
        return _from_recurrence(read_recurrence(text, str(request.get('ics') or '')))
    n, x = sp.Symbol('n', integer=True, nonnegative=True), sym('x')
    f = parse(text, {'n': n})
    if not isinstance(f, sp.Expr):
        raise UserError('Escribe el término general en n, o la función generatriz en x.')
    if f.has(x) and not f.has(n):
        return _coefficients(f, x, n)
    if f.free_symbols - {n}:
        raise UserError('El término general solo puede llevar la letra n.')
    total, lines = S.Zero, []
    for term in Add.make_args(sp.expand(sp.expand_power_exp(f))):
        part = _of_term(term, n, x)
        lines.append(rf'{L(term)} \;\to\; {L(part)}')
        total += part
    found = _as_series_sum(total, x) if total.is_rational_function(x) else simplest(total)
    name = 'G(x)'
    steps = [
        step(
            'Definición',
            rf'{name} = \sum_{{n=0}}^{{\infty}} {L(f) if not f.is_Add else "(" + L(f) + ")"}\,x^n',
            'El término aₙ es el coeficiente de xⁿ.',
        ),
        step(
            'Series conocidas',
            rows(*lines),
            'Salen de 1/(1 − bx) = Σ bⁿxⁿ y de derivar: x·d/dx multiplica cada término por n.',
        ),
        step('Función generatriz', f'{name} = {L(found)}'),
    ]
    if not _same_terms(found, x, lambda at: f.subs(n, at)):
        raise UserError(UNFIT)
    return result(found, latex=f'{name} = {L(found)}', numeric=False, inputLatex=rf'a_n = {L(f)}', steps=steps)


def _as_series_sum(f, x):
    """A quotient whose denominator begins with 1, as in 1/(1 − 2x)."""
    above, below = sp.fraction(sp.factor(sp.cancel(sp.together(f))))
    scale, factors = sp.factor_list(below, x)
    for factor, times in factors:
        scale *= factor.subs(x, 0) ** times or 1
    below = Mul(
        *(
            (factor if factor.subs(x, 0) == 0 else sp.expand(factor / factor.subs(x, 0))) ** times
            for factor, times in factors
        )
    )
    return sp.factor(above / scale) / below


def _of_term(term, n, x):
    """Σ of c·nᵏ·bⁿ·xⁿ, perhaps over n!."""
    factor, power, base, shape = S.One, 0, S.One, None
    for part in Mul.make_args(term):
        b, exponent = part.as_base_exp()
        if not part.has(n):
            factor *= part
        elif b == n and exponent.is_Integer and exponent > 0:
            power = int(exponent)
        elif not b.has(n) and sp.degree(exponent, n) == 1:
            base *= b ** exponent.coeff(n, 1)
        elif b == sp.factorial(n) and exponent == -1 and shape is None:
            shape = 'exponential'
        elif isinstance(b, sp.binomial) and exponent == 1 and b.args[1] == n and not b.args[0].has(n) and shape is None:
            shape = b.args[0]
        else:
            raise UserError(f'No conozco la serie de {spoken(part)}.')
    series = (
        1 / (1 - base * x) if shape is None else sp.exp(base * x) if shape == 'exponential' else (1 + base * x) ** shape
    )
    for _ in range(power):
        series = sp.factor(x * sp.diff(series, x))
    return factor * (_as_series_sum(series, x) if series.is_rational_function(x) else series)


def _same_terms(f, x, term):
    series = sp.series(f, x, 0, SHOWN_TERMS).removeO()
    return all(sp.simplify(series.coeff(x, at) - term(at)) == 0 for at in range(SHOWN_TERMS))


def _coefficients(f, x, n):
    """From G(x) back to aₙ."""
    series = sp.series(f, x, 0, SHOWN_TERMS).removeO()
    first = [sp.simplify(series.coeff(x, at)) for at in range(SHOWN_TERMS)]
    steps = [
        step(
            'Desarrollar en potencias',
            'G(x) = '
            + ' + '.join(L(value * x**at) for at, value in enumerate(first) if value != 0).replace('+ -', '- ')
            + r' + \cdots',
            'El coeficiente de xⁿ es el término aₙ.',
        )
    ]
    shown = r',\ '.join(L(value) for value in first)
    formula = _closed_form(f, x, n)
    if formula is None:
        latex = rf'a_n:\ {shown},\ \ldots'
        steps.append(step('Leer los coeficientes', latex))
        return result(
            sp.Tuple(*first),
            text=', '.join(to_text(value) for value in first),
            latex=latex,
            numeric=False,
            inputLatex=f'G(x) = {L(f)}',
            steps=steps,
            warnings=['No encontré una fórmula para el término general: estos son los primeros.'],
        )
    steps.append(
        step(
            'Separar en fracciones',
            f'G(x) = {L(sp.apart(f, x))}',
            'Cada fracción sencilla es una serie geométrica o una derivada suya.',
        )
    )
    latex = f'a_n = {L(formula)}'
    steps.append(step('Término general', latex))
    return result(formula, latex=latex, numeric=False, inputLatex=f'G(x) = {L(f)}', steps=steps)


def _closed_form(f, x, n):
    """The coefficient of xⁿ of a proper rational function with rational poles."""
    if not f.is_rational_function(x):
        return None
    total = S.Zero
    for part in Add.make_args(sp.apart(f, x)):
        above, below = sp.fraction(sp.together(part))
        if above.has(x) or not below.has(x):
            return None
        scale, factors = sp.factor_list(below, x)
        if len(factors) != 1 or sp.degree(factors[0][0], x) != 1:
            return None
        line, times = factors[0]
        constant = line.subs(x, 0)
        if constant == 0:
            return None
        ratio = -line.coeff(x, 1) / constant
        choose = Mul(*(n + i for i in range(1, times))) / sp.factorial(times - 1)
        total += above / (scale * constant**times) * choose * (1 if ratio == 1 else ratio**n)
    return simplest(total)


def _from_recurrence(problem):
    n, x, k = problem.n, sym('x'), problem.order
    if any(c.has(n) for c in problem.coefficients) or sorted(problem.given) != list(range(k)):
        raise UserError(
            f'Hacen falta coeficientes constantes y los términos {problem.name}₀ a {problem.name}₍{k - 1}₎.'
        )
    # Σ a(n+k) x^(n+k) + … : every shifted sum is G minus its first terms
    right = _of_sum(problem.g, n, x) * x**k
    for i, c in enumerate(problem.coefficients):
        right += c * x ** (k - i) * Add(*(problem.given[j] * x**j for j in range(i)))
    below = Add(*(c * x ** (k - i) for i, c in enumerate(problem.coefficients)))
    found = _as_series_sum(right / below, x)
    steps = [
        step(
            'Sumar la recurrencia',
            rf'\left({L(below)}\right) G(x) = '
            rf'{L(sp.expand(sp.cancel(right)) if right.is_polynomial(x) else sp.together(right))}',
            'Se multiplica por xⁿ y se suma para todo n: cada suma desplazada es G(x) sin sus primeros términos.',
        ),
        step('Despejar G(x)', f'G(x) = {L(found)}'),
    ]
    terms = dict(problem.terms(SHOWN_TERMS))
    if not _same_terms(found, x, lambda at: terms[at]):
        raise UserError(UNFIT)
    return result(found, latex=f'G(x) = {L(found)}', numeric=False, inputLatex=_typed(problem), steps=steps)


def _of_sum(g, n, x):
    return (
        Add(*(_of_term(term, n, x) for term in Add.make_args(sp.expand(sp.expand_power_exp(g))))) if g != 0 else S.Zero
    )


SUBS = {'recurrence': _op_recurrence, 'genfunc': _op_generating}
