"""Arithmetic and geometric progressions: whatever the given data allow."""

import re
from collections.abc import Callable
from dataclasses import dataclass

from sympy import ComplexRootOf, Expr, Integer, Poly, S, expand, factor, log, powsimp, root, simplify, solve, sqrt

from tv_board import equal, rows
from tv_core import UserError, parse, result, split_top, spoken, step, sym, to_text
from tv_core import to_latex as L

N = sym('n')
LONGEST_SUM = 30  # of a geometric progression whose ratio is sought: the degree of its equation


@dataclass(frozen=True)
class Rule:
    """One way to find a missing quantity from others: when it fits, its formula, and what it gives."""

    finds: str
    needs: tuple
    title: str
    formula: str
    gives: Callable


# The shorter ways first. `an` is the n-th term and S the sum of the first n.
ARITHMETIC = (
    Rule(
        'd',
        ('a1', 'an', 'n'),
        'Hallar la diferencia',
        r'd = \frac{a_n-a_1}{n-1}',
        lambda q: (q['an'] - q['a1']) / (q['n'] - 1),
    ),
    Rule(
        'a1',
        ('an', 'd', 'n'),
        'Hallar el primer término',
        r'a_1 = a_n-(n-1)d',
        lambda q: q['an'] - (q['n'] - 1) * q['d'],
    ),
    Rule(
        'n',
        ('a1', 'an', 'd'),
        'Hallar el número de términos',
        r'n = \frac{a_n-a_1}{d}+1',
        lambda q: (q['an'] - q['a1']) / q['d'] + 1,
    ),
    Rule(
        'a1',
        ('S', 'an', 'n'),
        'Hallar el primer término',
        r'a_1 = \frac{2S_n}{n}-a_n',
        lambda q: 2 * q['S'] / q['n'] - q['an'],
    ),
    Rule(
        'n',
        ('S', 'a1', 'an'),
        'Hallar el número de términos',
        r'n = \frac{2S_n}{a_1+a_n}',
        lambda q: 2 * q['S'] / (q['a1'] + q['an']),
    ),
    Rule(
        'd',
        ('S', 'a1', 'n'),
        'Hallar la diferencia',
        r'd = \frac{2(S_n-n\,a_1)}{n(n-1)}',
        lambda q: 2 * (q['S'] - q['n'] * q['a1']) / (q['n'] * (q['n'] - 1)),
    ),
    Rule(
        'a1',
        ('S', 'd', 'n'),
        'Hallar el primer término',
        r'a_1 = \frac{S_n}{n}-\frac{(n-1)d}{2}',
        lambda q: q['S'] / q['n'] - (q['n'] - 1) * q['d'] / 2,
    ),
    Rule(
        'n',
        ('S', 'a1', 'd'),
        'Hallar el número de términos',
        r'S_n = \frac{n\,(2a_1+(n-1)d)}{2}',
        lambda q: _count(N * (2 * q['a1'] + (N - 1) * q['d']) / 2 - q['S']),
    ),
    Rule(
        'n',
        ('S', 'an', 'd'),
        'Hallar el número de términos',
        r'S_n = \frac{n\,(2a_n-(n-1)d)}{2}',
        lambda q: _count(N * (2 * q['an'] - (N - 1) * q['d']) / 2 - q['S']),
    ),
)
GEOMETRIC = (
    Rule(
        'r',
        ('a1', 'an', 'n'),
        'Hallar la razón',
        r'r^{n-1} = \frac{a_n}{a_1}',
        lambda q: real_ratios(q['an'] / q['a1'], q['n'] - 1),
    ),
    Rule(
        'a1',
        ('an', 'r', 'n'),
        'Hallar el primer término',
        r'a_1 = \frac{a_n}{r^{n-1}}',
        lambda q: q['an'] / q['r'] ** (q['n'] - 1),
    ),
    Rule(
        'a1',
        ('S', 'n', 'r'),
        'Hallar el primer término',
        r'a_1 = S_n\cdot\frac{r-1}{r^n-1}',
        lambda q: q['S'] / q['n'] if q['r'] == 1 else q['S'] * (q['r'] - 1) / (q['r'] ** q['n'] - 1),
    ),
    Rule(
        'n',
        ('S', 'a1', 'r'),
        'Hallar el número de términos',
        r'r^n = \frac{S_n(r-1)}{a_1}+1',
        lambda q: q['S'] / q['a1'] if q['r'] == 1 else _exponent(q['S'] * (q['r'] - 1) / q['a1'] + 1, q['r']),
    ),
    Rule(
        'n',
        ('a1', 'an', 'r'),
        'Hallar el número de términos',
        r'r^{n-1} = \frac{a_n}{a_1}',
        lambda q: _exponent(q['r'] * q['an'] / q['a1'], q['r']),
    ),
    Rule(
        'r',
        ('S', 'a1', 'an'),
        'Hallar la razón',
        r'r = \frac{S_n-a_1}{S_n-a_n}',
        lambda q: (q['S'] - q['a1']) / (q['S'] - q['an']),
    ),
    Rule(
        'a1',
        ('S', 'an', 'r'),
        'Hallar el primer término',
        r'a_1 = r\,a_n-(r-1)S_n',
        lambda q: q['r'] * q['an'] - (q['r'] - 1) * q['S'],
    ),
)
NAMES = {'a1': 'a_1', 'an': 'a_n', 'd': 'd', 'r': 'r', 'n': 'n', 'S': 'S_n'}


def arithmetic(request):
    known, terms, sums = _data(request.get('expr'), 'd')
    steps = []
    if len(terms) > 1 and 'd' not in known:
        (i, first), (j, second) = sorted(terms.items())[:2]
        known['d'] = simplify((second - first) / (j - i))
        steps.append(
            step(
                'Hallar la diferencia',
                equal('d', rf'\frac{{a_{{{j}}}-a_{{{i}}}}}{{{j}-{i}}}', L(known['d'])),
                f'De a{i} a a{j} se suma d {j - i} veces.',
            )
        )
    _first_term(
        known,
        terms,
        steps,
        'd',
        lambda value, k: value - (k - 1) * known['d'],
        lambda k: rf'a_{{{k}}}-{k - 1}d' if k > 2 else 'a_2-d',
    )
    cases, steps = _derive(_from_sums([known], terms, sums, 'd', steps), ARITHMETIC, steps, 'd')
    return _together(steps, cases, lambda case: _arithmetic_answer(case, terms))


def _arithmetic_answer(known, terms):
    _same_terms(terms, lambda k: known['a1'] + (k - 1) * known['d'])
    a, d = known['a1'], known['d']
    general = expand(a + (N - 1) * d)
    total = factor(expand(N * (a + general) / 2))
    steps = [
        step(
            'Término general',
            equal('a_n', 'a_1+(n-1)d', L(general)),
            'Para llegar al término n se suma d, n − 1 veces.',
        )
    ]
    return _summary(
        known,
        'd',
        general,
        total,
        r'\frac{n\,(a_1+a_n)}{2}',
        'El primero y el último suman lo mismo que el segundo y el penúltimo.',
        steps,
    )


def geometric(request):
    known, terms, sums = _data(request.get('expr'), 'r')
    steps, ratios = [], [known['r']] if 'r' in known else []
    if len(terms) > 1 and not ratios:
        (i, first), (j, second) = sorted(terms.items())[:2]
        if first == 0:
            raise UserError('Una progresión geométrica no puede tener términos iguales a 0.')
        ratios = real_ratios(second / first, Integer(j - i))
        shown = r'\quad\text{o}\quad '.join(f'r = {L(ratio)}' for ratio in ratios)
        power = 'r' if j - i == 1 else f'r^{{{j - i}}}'
        steps.append(
            step(
                'Hallar la razón',
                rows(equal(power, rf'\frac{{a_{{{j}}}}}{{a_{{{i}}}}}', L(second / first)), shown),
                f'De a{i} a a{j} se multiplica por r {j - i} veces.'
                + (' Con exponente par hay dos razones.' if len(ratios) > 1 else ''),
            )
        )
    cases = [{**known, 'r': ratio} for ratio in ratios] or [known]
    for case in cases:
        _first_term(
            case,
            terms,
            steps,
            'r',
            lambda value, k, r=case.get('r'): value / r ** (k - 1),
            lambda k: rf'\frac{{a_{{{k}}}}}{{r^{{{k - 1}}}}}' if k > 2 else r'\frac{a_2}{r}',
        )
    cases, steps = _derive(_from_sums(cases, terms, sums, 'r', steps), GEOMETRIC, steps, 'r')
    return _together(steps, cases, lambda case: _geometric_answer(case, terms, len(cases) > 1))


def _together(steps, cases, answer_to):
    """One answer from those to the cases, without the cases that other data contradict."""
    found, contradiction = [], None
    for case in cases:
        try:
            found.append((case, answer_to(case)))
        except UserError as problem:
            contradiction = problem
    if not found:
        raise contradiction
    cases, answers = zip(*found)
    if len(answers) == 1:
        return {**answers[0], 'steps': steps + answers[0]['steps']}
    is_same = len({tuple(case.get(name) for name in ('a1', 'd', 'r')) for case in cases}) == 1
    count = 'dos' if len(answers) == 2 else len(answers)
    latex = r'\\[4pt] '.join('&' + answer['latex'] for answer in answers)
    return result(
        S.Zero,
        text=' | '.join(answer['text'] for answer in answers),
        latex=rf'\begin{{aligned}}{latex}\end{{aligned}}',
        numeric=False,
        steps=steps + [one for answer in answers for one in answer['steps']],
        warnings=[f'Hay {count} {"números de términos" if is_same else "progresiones"} que cumplen los datos.'],
    )


def _geometric_answer(case, terms, several):
    a, r = case['a1'], case['r']
    if a == 0 or r == 0:
        raise UserError('En una progresión geométrica ni los términos ni la razón pueden ser 0.')
    _same_terms(terms, lambda k: a * r ** (k - 1))
    general = r**N if a == r else powsimp(a * r ** (N - 1))
    total = N * a if r == 1 else simplify(a * (r**N - 1) / (r - 1))
    steps = [
        step(
            f'Término general con r = {spoken(r)}' if several else 'Término general',
            equal('a_n', 'a_1 r^{n-1}', geometric_term(a, r)),
            'Para llegar al término n se multiplica por r, n − 1 veces.',
        )
    ]
    sum_formula, sum_why = (
        (r'n\,a_1', 'Con r = 1 todos los términos son iguales.')
        if r == 1
        else (r'a_1\cdot\frac{r^n-1}{r-1}', 'Se resta la suma multiplicada por r, y casi todo se cancela.')
    )
    return _summary(
        case,
        'r',
        general,
        total,
        sum_formula,
        sum_why,
        steps,
        shown_general=geometric_term(a, r),
    )


def geometric_term(a, r):
    place = 'n' if a == r else 'n-1'
    power = rf'{L(r)}^{{{place}}}' if r.is_Symbol or r.is_Integer and r > 0 else rf'\left({L(r)}\right)^{{{place}}}'
    return power if a in (1, r) else rf'{L(a)}\cdot {power}'


def _data(text, step_name):
    """The quantities typed, the terms a3 = 7 by their place, and the sums S10 = 155 by their length."""
    known, terms, sums = {}, {}, {}
    for piece in split_top(str(text or '')):
        match = re.fullmatch(r'\s*(a_?\{?\d+\}?|a_?n|[drn]|S(?:_?(?:n|\d+))?)\s*=\s*(.+)', piece)
        if not match:
            raise UserError(f'No entiendo «{piece}»: escribe datos como a1=2, {step_name}=3, n=10.')
        name, value = re.sub(r'[_{}]', '', match.group(1)), parse(match.group(2))
        if not isinstance(value, Expr):
            raise UserError(f'«{piece}» debe dar un número.')
        if name in 'dr' and name != step_name:
            raise UserError(f'En esta progresión se usa {step_name}, no {name}.')
        if name[0] == 'S' and name[1:].isdigit():
            known['n'], name = Integer(name[1:]), 'S'
            sums[int(known['n'])] = value
        if name == 'Sn':
            name = 'S'
        if re.fullmatch(r'a\d+', name):
            place = int(name[1:])
            if place < 1:
                raise UserError('Los términos se cuentan desde a1.')
            terms[place] = value
            if place == 1:
                known['a1'] = value
        else:
            known[name] = value
    if 'n' in known and known['n'].is_number and not (known['n'].is_Integer and known['n'] > 0):
        raise UserError('n debe ser un número natural.')
    if 'n' in known and known['n'].is_Integer:
        place = int(known['n'])
        if 'an' in known:
            terms[place] = known['an']
        elif place in terms:
            known['an'] = terms[place]
        if 'S' in known:
            sums[place] = known['S']
    return known, terms, sums


def _first_term(known, terms, steps, name, back, formula):
    """a1 from any term, once the difference or ratio is known."""
    if 'a1' in known or name not in known or not terms:
        return
    place, value = min(terms.items())
    known['a1'] = simplify(back(value, place))
    steps.append(step('Hallar el primer término', equal('a_1', formula(place), L(known['a1']))))


def _from_sums(cases, terms, sums, name, steps):
    """The cases with a1 and the difference or ratio that two of the data determine together, one of them a sum."""
    given = [('a', place, value) for place, value in sorted(terms.items())]
    given += [('S', count, value) for count, value in sorted(sums.items()) if count <= LONGEST_SUM]
    is_done = any({'a1', name} <= set(known) or name in known for known in cases)
    if is_done or not sums or len(given) < 2 or any(value.free_symbols for *_, value in given):
        return cases
    pace, (one, other) = sym(name), (given[0], given[-1])

    def share(datum):
        """What the datum is when a1 = 1, for a ratio; its multiples of a1 and d, for a difference."""
        kind, count, _ = datum
        if name == 'r':
            return pace ** (count - 1) if kind == 'a' else sum(pace**k for k in range(count))
        return (Integer(1), Integer(count - 1)) if kind == 'a' else (Integer(count), Integer(count * (count - 1) // 2))

    if name == 'd':
        (p, q), (s, t) = share(one), share(other)
        first, gap = sym('a_1'), pace
        system = [equal(L(p * first + q * gap), L(one[2])), equal(L(s * first + t * gap), L(other[2]))]
        found = [((one[2] * t - other[2] * q) / (p * t - q * s), (p * other[2] - s * one[2]) / (p * t - q * s))]
    else:
        system = [equal(_times_first(share(datum)), L(datum[2])) for datum in (one, other)]
        equation = Poly(expand(share(one) * other[2] - share(other) * one[2]), pace).primitive()[1]
        equation = -equation if equation.LC() < 0 else equation
        ratios = [ratio for ratio in dict.fromkeys(equation.real_roots()) if ratio != 0 and share(one).subs(pace, ratio) != 0]
        ratios = [ratio.evalf(15) if ratio.has(ComplexRootOf) else ratio for ratio in ratios]
        found = [(one[2] / share(one).subs(pace, ratio), ratio) for ratio in ratios]
        system.append(f'{L(equation.as_expr())} = 0')
    if not found:
        raise UserError('Ninguna progresión con números reales cumple esos datos.')
    shown = [rf'a_1 = {L(a)},\quad {name} = {L(size)}' for a, size in found]
    steps.append(step('Plantear un sistema', rows(*system), 'Cada dato se escribe con a₁ y ' + name + '.'))
    steps.append(step('Resolverlo', rows(*shown)))
    return [{**cases[0], 'a1': simplify(a), name: size} for a, size in found]


def _times_first(share):
    return 'a_1' if share == 1 else rf'a_1\left({L(share)}\right)' if share.is_Add else rf'a_1 {L(share)}'


def _derive(cases, rules, steps, name):
    """Applies the rules until the first term and the difference or ratio are known."""
    finished = []
    while cases:
        known = cases.pop(0)
        while (
            not {'a1', name} <= set(known)
            or ('n' not in known and {'S', 'a1', name} <= set(known))
            or ('n' not in known and 'an' in known)
        ):
            rule = next(
                (rule for rule in rules if rule.finds not in known and all(need in known for need in rule.needs)), None
            )
            if rule is None:
                if {'a1', name} <= set(known):
                    break
                raise UserError(f'Faltan datos: hacen falta, por ejemplo, a1 y {name}, o dos términos.')
            try:
                found = rule.gives(known)
            except ZeroDivisionError:
                found = None
            values = found if isinstance(found, list) else [found]
            if not values or any(value is None or value.has(S.ComplexInfinity, S.NaN) for value in values):
                raise UserError('Ninguna progresión cumple esos datos.')
            values = [simplify(value) for value in values]
            if rule.finds == 'n' and values[0].is_number and not (values[0].is_Integer and values[0] > 0):
                raise UserError('Ninguna progresión cumple esos datos: el número de términos no sería natural.')
            shown = r'\quad\text{o}\quad '.join(f'{NAMES[rule.finds]} = {L(value)}' for value in values)
            steps.append(step(rule.title, rows(rule.formula, shown)))
            for value in values[1:]:
                cases.append({**known, rule.finds: value})
            known[rule.finds] = values[0]
        finished.append(known)
    return finished, steps


def _same_terms(terms, term):
    for place, value in terms.items():
        if _differs(term(place), value):
            raise UserError(
                f'Los datos se contradicen: a{place} sería {to_text(simplify(term(place)))}, no {to_text(value)}.'
            )


def _differs(found, given):
    gap = simplify(found - given)
    return abs(gap) > 1e-9 * abs(given) if gap.is_Float else gap != 0


def _summary(known, name, general, total, sum_formula, sum_why, steps, shown_general=None):
    """Everything that is known of one progression."""
    shown = [f'a_1 = {L(known["a1"])}', f'{name} = {L(known[name])}', f'a_n = {shown_general or L(general)}']
    told = [f'a1 = {to_text(known["a1"])}', f'{name} = {to_text(known[name])}', f'an = {to_text(general)}']
    n = known.get('n')
    if n is not None:
        last, all_ = simplify(general.subs(N, n)), simplify(total.subs(N, n))
        if 'S' in known and _differs(all_, known['S']):
            raise UserError(f'Los datos se contradicen: la suma sería {to_text(all_)}.')
        place = L(n)
        steps.append(step(f'Término {to_text(n)}', equal(f'a_{{{place}}}', L(last))))
        steps.append(step('Suma', equal(f'S_{{{place}}}', sum_formula, L(all_)), sum_why))
        shown += [f'n = {place}', f'a_{{{place}}} = {L(last)}', f'S_{{{place}}} = {L(all_)}']
        told += [f'n = {to_text(n)}', f'a{to_text(n)} = {to_text(last)}', f'S{to_text(n)} = {to_text(all_)}']
    else:
        steps.append(step('Suma', equal('S_n', sum_formula, L(total)), sum_why))
        shown.append(f'S_n = {L(total)}')
        told.append(f'Sn = {to_text(total)}')
    ratio = known.get('r')
    if name == 'r' and ratio.is_number and abs(ratio) < 1:
        endless = simplify(known['a1'] / (1 - ratio))
        steps.append(
            step(
                'Suma infinita',
                equal(r'S_{\infty}', r'\frac{a_1}{1-r}', L(endless)),
                'Existe porque |r| < 1: los términos tienden a 0.',
            )
        )
        shown.append(rf'S_{{\infty}} = {L(endless)}')
        told.append(f'S∞ = {to_text(endless)}')
    latex = rows(r',\quad '.join(shown[:3]), r',\quad '.join(shown[3:]))
    steps.append(step('Resumen', latex))
    return result(S.Zero, text='; '.join(told), latex=latex, numeric=False, steps=steps)


def _count(equation):
    """The natural solutions of an equation in n."""
    return [value for value in solve(equation, N) if not value.is_number or value.is_Integer and value > 0]


def real_ratios(power, exponent):
    """The real r with r^exponent = power."""
    if not exponent.is_Integer or exponent < 1:
        return [root(power, exponent)] if exponent.free_symbols else []
    if exponent % 2:
        return [-root(-power, exponent) if power.is_negative else root(power, exponent)]
    if power.is_negative:
        raise UserError('Ninguna progresión con números reales cumple esos datos: una potencia par no es negativa.')
    found = sqrt(power) if exponent == 2 else root(power, exponent)
    return [found, -found]


def _exponent(power, base):
    """k with base^k = power, a whole number."""
    if not (power.is_number and base.is_number):
        return log(power) / log(base)
    if base == power == 1:
        raise UserError('Faltan datos: con r = 1 todos los términos son iguales, y n puede ser cualquiera.')
    for k in range(0, 400):
        if base**k == power:
            return Integer(k)
    return None


def typed_number(text, name):
    value = parse(str(text if text is not None else ''))
    if not isinstance(value, Expr):
        raise UserError(f'{name} debe ser un número.')
    return value
