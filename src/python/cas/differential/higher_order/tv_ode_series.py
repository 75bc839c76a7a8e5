"""Series solutions of a homogeneous linear equation of second order, at an ordinary or a regular singular point.

With z = x − x₀ the equation is written z²·A·y″ + z·B·y′ + C·y = 0, where A(0) ≠ 0. It turns zᵐ into Σ Fₖ(m)·zᵐ⁺ᵏ, with
Fₖ(m) = Aₖ·m(m − 1) + Bₖ·m + Cₖ: F₀ is the indicial polynomial, and the others give the recurrence.
"""

import sympy as sp
from sympy import S

from tv_board import equal, rows
from tv_calc_lab_base import value_of
from tv_core import UserError, read_ode, spoken, step, sym, to_latex as L
from tv_edo_lab import drawn, letters_warning
from tv_ode_form import plain_form
from tv_patience import within
from tv_print import sum_of
from tv_solutions import equation
from tv_values import has_value

MOST_TERMS = 30
WIDEST_GAP = 60  # between the exponents
PATIENCE = 12
z, n, r = sp.Dummy('z'), sym('n'), sym('r')


def series(request):
    """`expr`: the equation. `x0`: the point. `terms`: how many powers of each series."""
    ode = read_ode(request['expr'])
    form = plain_form(ode)
    if form.order != 2 or not form.linear or form.linear.g != 0:
        raise UserError('Escribe una ecuación lineal homogénea de segundo orden, como y″ − x·y = 0.')
    x0 = value_of({'x0': request.get('x0') or '0'}, 'x0', 'el punto x₀')
    if not x0.is_real:
        raise UserError('El punto x₀ debe ser un número real.')
    asked = int(request.get('terms') or 8)
    terms = max(2, min(MOST_TERMS, asked))
    found = within(PATIENCE, lambda: _expanded(form, x0, terms))
    if found is None:
        raise UserError('El desarrollo tarda demasiado: pide menos términos.')
    warnings = letters_warning(form.zero, form.x, *form.slots)
    if asked != terms:
        warnings.append(f'Se dan {terms} términos: pueden ser de 2 a {MOST_TERMS}.')
    if ode.conditions:
        warnings.append('Las condiciones no se usan: se dan dos soluciones independientes.')
    return *found, warnings


def _expanded(form, x0, terms):
    x = form.x
    a0, a1, a2 = form.linear.coefficients
    p, q = sp.cancel(a1 / a2), sp.cancel(a0 / a2)
    recurrence = _Recurrence(p.subs(x, z + x0), q.subs(x, z + x0), x0, terms)
    told = [step('Forma normal', rows(equation(sym('p'), p), equation(sym('q'), q)), 'Se escribe y″ + p·y′ + q·y = 0.')]
    writer = _Writer(x, x0, terms, recurrence.depth)
    solve = _at_ordinary_point if recurrence.is_ordinary else _by_frobenius
    data, (first, second) = solve(recurrence, writer, told)
    told.append(step('Soluciones', rows(f'y_1 = {first[0]}', f'y_2 = {second[0]}'), 'La general es C₁·y₁ + C₂·y₂.'))
    data |= {'y1': first[0], 'y2': second[0], 'x0': float(x0), **_reach(recurrence, p, q, x)}
    data |= {'y1Js': drawn(first[1], {x: 'x'}), 'y2Js': drawn(second[1], {x: 'x'})}
    return data, told


def _at_ordinary_point(recurrence, writer, told):
    rule = recurrence.latex(S.Zero)
    told.append(
        step(
            'Probar una serie',
            rf'y = \sum_{{n=0}}^{{\infty}} a_n {writer.base}^n',
            'p y q son analíticas en el punto: es ordinario, y hay dos soluciones en serie de potencias.',
        )
    )
    if rule:
        told.append(step('Recurrencia', rule, 'Se sustituye la serie y se anula el coeficiente de cada potencia.'))
    told.append(step('Elegir a₀ y a₁', rows(r'y_1:\ a_0 = 1,\ a_1 = 0', r'y_2:\ a_0 = 0,\ a_1 = 1'), 'Son y e y′ en el punto.'))
    odd = recurrence.coefficients(S.One, writer.count)
    _, even = recurrence.second(S.One, S.Zero, odd, writer.count)
    return {'kind': 'ordinary', 'rec': rule}, (writer.series(even), writer.series([S.Zero, *odd]))


def _by_frobenius(recurrence, writer, told):
    indicial = sp.Poly(recurrence.weight(0, r), r).monic()
    if indicial.free_symbols != {r}:
        raise UserError('Los exponentes dependen de una letra: escribe un número en su lugar.')
    _, b, c = indicial.all_coeffs()
    gap = sp.sqrt(sp.expand(b**2 - 4 * c))
    high, low = sp.expand((gap - b) / 2), sp.expand((-gap - b) / 2)
    if gap.is_integer and gap > WIDEST_GAP:
        raise UserError(f'Los exponentes difieren en más de {WIDEST_GAP}.')
    rule = recurrence.latex(r)
    told.append(
        step(
            'Probar una serie de Frobenius',
            rf'y = \sum_{{n=0}}^{{\infty}} a_n {writer.base}^{{n+r}}',
            'El punto es singular regular: p tiene a lo sumo un polo simple y q, uno doble. Se toma x > x₀.',
        )
    )
    exponents = rows(equation(indicial.as_expr()), rf'r_1 = {L(high)},\quad r_2 = {L(low)}')
    told.append(step('Ecuación indicial', exponents, 'Es el coeficiente de la potencia más baja, con a₀ = 1.'))
    if rule:
        told.append(step('Recurrencia', rule, 'Se anula el coeficiente de cada una de las demás potencias.'))
    a = recurrence.coefficients(high, writer.count)
    if not gap.is_real:
        kind, case, pair = 'complex', 'exponentes complejos conjugados', writer.real_parts(a, high)
    elif not gap.is_integer:
        kind, case = 'distinct', 'los exponentes no difieren en un entero'
        pair = writer.series(a, high), writer.series(recurrence.coefficients(low, writer.count), low)
    else:
        weight, b = recurrence.second(high, low, a, writer.count)
        kind, case = ('integer', 'los exponentes difieren en un entero') if gap else ('double', 'exponente doble')
        case += ', con logaritmo' if weight != 0 else ', sin logaritmo'
        shape = rf'y_2 = K\,y_1\ln {writer.base} + \sum_{{n=0}}^{{\infty}} b_n {writer.base}^{{n+r_2}}'
        why = 'Con r₂ la recurrencia puede no dar otra solución. K y los bₙ salen de sustituir esta forma.'
        told.append(step('Segunda solución', rows(shape, f'K = {L(weight)}'), why))
        first = writer.series(a, high)
        pair = first, writer.with_logarithm(weight, first, writer.series(b, low))
    return {'kind': kind, 'case': case, 'rec': rule}, pair


class _Recurrence:
    """The Fₖ of y″ + p·y′ + q·y = 0, p and q being functions of z. `depth` is the last k that counts, None if endless."""

    def __init__(self, p, q, x0, terms):
        self.x0, self.functions = x0, (sp.cancel(z * p), sp.cancel(z**2 * q))
        self.depth, self.lead = None, S.One
        if all(part.is_rational_function(z) for part in self.functions):
            self.lead = sp.lcm(*(sp.denom(part) for part in self.functions))
            if sp.expand(self.lead.subs(z, 0)) == 0:
                raise self._irregular()
            self._keep(self.lead, *(sp.cancel(part * self.lead) for part in self.functions))
            self.depth = max(map(len, self.rows)) - 1
        else:
            self._expand(terms + 1)
        self.is_ordinary = self.weight(0, r) == self.rows[0][0] * r * (r - 1) and self.weight(1, 0) == 0

    def _keep(self, *polynomials):
        self.rows = [sp.Poly(part, z).all_coeffs()[::-1] for part in polynomials]

    def _expand(self, count):
        both = sp.Tuple(*self.functions)
        if both.has(sp.sign, sp.Piecewise, sp.floor, sp.ceiling, sp.Abs) or not all(
            has_value(call.args[0].subs(z, 0)) for call in both.atoms(sp.Function)
        ):
            raise self._irregular()
        polynomials = [sp.expand(sp.series(part, z, 0, count).removeO()) for part in self.functions]
        if not all(part.is_polynomial(z) for part in polynomials):
            raise self._irregular()
        self._keep(S.One, *polynomials)
        self.known = count

    def _irregular(self):
        return UserError(
            f'x₀ = {spoken(self.x0)} es un punto singular irregular: el método de Frobenius no se puede aplicar.'
        )

    def weight(self, k, m):
        a, b, c = (row[k] if k < len(row) else S.Zero for row in self.rows)
        return a * m * (m - 1) + b * m + c

    def _carried(self, known, exponent):
        """What the known coefficients add to the next power."""
        return sp.Add(*(self.weight(len(known) - i, i + exponent) * value for i, value in enumerate(known)))

    def coefficients(self, exponent, count):
        found = [S.One]
        while len(found) < count:
            found.append(_tidy(-self._carried(found, exponent) / self.weight(0, len(found) + exponent)))
        return found

    def second(self, high, low, first, count):
        """K and the bₙ of K·y₁·ln z + Σ bₙ·zⁿ⁺ˡᵒʷ, for exponents a whole number apart."""
        gap = int(high - low)
        if self.depth is None and gap >= self.known:
            self._expand(gap + 1)

        def of_logarithm(m):
            return sum(sp.diff(self.weight(m - i, r), r).subs(r, i + high) * first[i] for i in range(m + 1))

        weight, found = (S.Zero, [S.One]) if gap else (S.One, [S.Zero])
        for m in range(1, max(count, gap + 1)):
            carried = self._carried(found, low)
            if m == gap:
                weight = _tidy(-carried / of_logarithm(0))
                found.append(S.Zero)
            else:
                extra = weight * of_logarithm(m - gap) if weight != 0 else 0
                found.append(_tidy(-(carried + extra) / self.weight(0, m + low)))
        return weight, found

    def latex(self, exponent):
        """aₙ from those before it; None when that takes them all."""
        if self.depth is None:
            return None
        ratios = [-self.weight(k, n - k + exponent) / self.weight(0, n + exponent) for k in range(1, self.depth + 1)]
        terms = [_times(sp.factor(ratio), f'a_{{n-{k + 1}}}') for k, ratio in enumerate(ratios) if ratio != 0]
        return equal('a_n', sum_of(terms) if terms else '0')


def _tidy(number):
    return number if number.is_Rational else sp.factor(number) if number.free_symbols else sp.expand(sp.radsimp(number))


def _times(factor, latex):
    if factor in (1, -1):
        return latex if factor == 1 else f'-{latex}'
    return rf'\left({L(factor)}\right){latex}' if factor.is_Add else rf'{L(factor)}\,{latex}'


class _Writer:
    """Truncated series as pairs (LaTeX, expression). It wants `count` coefficients: the last tell whether they end."""

    def __init__(self, x, x0, terms, depth):
        self.offset, self.terms, self.depth = x - x0, terms, depth
        self.count = terms + (depth or 0)
        self.base = L(x) if x0 == 0 else rf'\left({L(x - x0)}\right)'

    def _power(self, exponent):
        return self.base if exponent == 1 else f'{self.base}^{{{L(exponent)}}}'

    def series(self, coefficients, exponent=S.Zero):
        shown = [(k, c) for k, c in enumerate(coefficients[: self.terms]) if c != 0]
        texts = [_times(c, self._power(S(k))) if k else L(c) for k, c in shown]
        if self.depth is None or any(c != 0 for c in coefficients[self.terms :]):
            texts.append(r'\cdots')
        latex = sum_of(texts) if texts else '0'
        if exponent != 0 and texts:
            latex = self._power(exponent) + ('' if latex == '1' else rf'\left({latex}\right)')
        return latex, self.offset**exponent * sp.Add(*(c * self.offset**k for k, c in shown))

    def with_logarithm(self, weight, first, rest):
        if weight == 0:
            return rest
        texts = [_times(weight, rf'y_1\ln {self.base}'), *([] if rest[0] == '0' else [rest[0]])]
        return sum_of(texts), weight * first[1] * sp.log(self.offset) + rest[1]

    def real_parts(self, coefficients, exponent):
        """The real and the imaginary part of the one complex solution."""
        alpha, beta = exponent.as_real_imag()
        u, v = (self.series([c.as_real_imag()[part] for c in coefficients], alpha) for part in (0, 1))
        cos, sin = (wave(beta * sp.log(self.offset)) for wave in (sp.cos, sp.sin))

        def joined(*products):
            kept = [(wave, part) for wave, part in products if part[0] != '0']
            texts = [L(wave) if part[0] == '1' else _times(wave, rf'\left[{part[0]}\right]') for wave, part in kept]
            return sum_of(texts), sp.Add(*(wave * part[1] for wave, part in kept))

        return joined((cos, u), (-sin, v)), joined((sin, u), (cos, v))


def _reach(recurrence, p, q, x):
    """The distance to the nearest other singularity, complex ones too; or that there is none; or nothing known."""
    if recurrence.depth is not None and recurrence.lead.free_symbols == {z}:
        singularities = sp.Poly(recurrence.lead, z).sqf_part().nroots(maxsteps=500)
        return {'radius': min(float(abs(root)) for root in singularities)}
    return {'entire': _is_entire(p, x) and _is_entire(q, x) or recurrence.depth is not None and not recurrence.lead.has(z)}


def _is_entire(f, x):
    if not f.has(x) or f == x:
        return True
    is_closed = f.func in (sp.Add, sp.Mul, sp.exp, sp.sin, sp.cos, sp.sinh, sp.cosh)
    return (is_closed or f.is_Pow and f.exp.is_Integer and f.exp > 0) and all(_is_entire(part, x) for part in f.args)
