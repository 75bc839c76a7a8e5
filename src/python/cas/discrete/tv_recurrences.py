"""Linear recurrences: read, solved and checked."""

import re
from dataclasses import dataclass

import sympy as sp
from sympy import Add, Mul, Pow, S, cos, sin

from tv_board import rows
from tv_core import UserError, parse, result, simplest, split_top, step, sym, to_latex as L, to_text
from tv_foreign_text import UNFIT
from tv_polynomials import polynomial_way
from tv_solutions import Unknown, equation, listed

LETTERS = 'ABDFGHKM'
HIGHEST_ORDER = 6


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
    called = re.search(r'\b([A-Za-z])\s*(?:\(|_\{?\(?)\s*(?!\1)([a-z])', text)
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
        if re.search(rf'(?<![A-Za-z_]){name}(?!\w|\s*\()', piece):
            raise UserError(f'«{name}» no puede ser una sucesión y también un número: usa otra letra para uno de los dos.')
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
    places = {sp.expand(part.args[0] - n): part for part in built.atoms(term)}
    if len(places) < 2 or not all(offset.is_Integer for offset in places):
        raise UserError(f'Los índices deben ser como {index}, {index} − 1 o {index} + 2.')
    offsets, used = zip(*sorted(places.items()))
    low, high = int(offsets[0]), int(offsets[-1])
    if high - low > HIGHEST_ORDER:
        raise UserError(f'El orden de la recurrencia es demasiado alto: el máximo es {HIGHEST_ORDER}.')
    slots = {part: sp.Dummy() for part in used}
    flat = sp.expand(built.subs(slots))
    above, below = sp.fraction(sp.together(flat))
    if not flat.is_polynomial(*slots.values()):  # a(n+1)/a(n) = 2
        flat = sp.expand(above)
    if not flat.is_polynomial(*slots.values()) or sp.Poly(flat, *slots.values()).total_degree() > 1:
        raise UserError('Solo se resuelven recurrencias lineales: sin productos ni potencias de los términos.')
    by_offset = {int(offset): flat.coeff(slots[part], 1) for offset, part in zip(offsets, used)}
    head = by_offset[high]
    coefficients = [sp.cancel((by_offset.get(low + k, S.Zero) / head).subs(n, n - low)) for k in range(high - low + 1)]
    g = sp.expand((-flat.subs({slot: 0 for slot in slots.values()}) / head).subs(n, n - low))
    problem = Recurrence(name, n, coefficients, g, given, -low)
    terms = dict(given and problem.terms(high - low + 5) or ())
    for at in terms:
        here = {slots[part]: terms.get(at + int(offset) - low) for part, offset in zip(used, offsets)}
        if None not in here.values() and below.subs(here).subs(n, at - low).is_zero:
            raise UserError('Con esos términos iniciales se divide entre 0.')
    return problem


def solve_recurrence(request):
    text, ics = str(request.get('expr') or ''), str(request.get('ics') or '')
    problem = read_recurrence(text, ics)
    n, k = problem.n, problem.order
    typed = as_typed(problem)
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
        answers = [equation(letter, value) for letter, value in values.items() if value != letter]
        if set(answers) != set(lines):
            lines.append(r',\quad '.join(answers))
        steps.append(step('Constantes', rows(*lines), 'Se imponen los términos iniciales.'))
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


def as_typed(problem):
    name, n = problem.name, problem.n
    terms = []
    for i, c in reversed(list(enumerate(problem.coefficients[:-1]))):
        if c == 0:
            continue
        c = c.subs(n, n - problem.order)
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
    # Where the ratio is 0 or has no value, the sequence starts after it.
    edges = sp.roots(sp.Mul(*sp.fraction(ratio)), n) if ratio.is_rational_function(n) else ()
    start = min(problem.given, default=max([0, *(int(edge) + 1 for edge in edges if edge.is_Integer)]))
    first = problem.given.get(start, sym('C'))
    j = sp.Symbol('j', integer=True)
    product = sp.product(ratio.subs(n, j), (j, start, n - 1))
    if product.has(sp.Product, sp.I):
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
