"""A differential equation with all its types, solved as the one that the user chooses. Without a formula it still answers."""

from copy import deepcopy
from dataclasses import replace

import sympy as sp

from tv_core import UserError, read_ode, value_at
from tv_edo_lab import drawn, letters_warning
from tv_laplace_steps import with_signals
from tv_ode import conclude, solve_ode
from tv_ode_check import check, level_function
from tv_ode_conditions import apply_conditions
from tv_ode_corners import sides_of
from tv_ode_joined import go_on
from tv_ode_solutions import members, said, singular_latex
from tv_ode_first_types import FIRST_ORDER
from tv_ode_form import conditions_of, plain_form
from tv_ode_higher_types import HIGHER_ORDER
from tv_ode_types import types_for
from tv_patience import within

PATIENCE = 6  # seconds for one method


def classify_and_solve(request):
    """`expr`: the equation with its conditions. `method`: the id of a type, or nothing for the usual choice."""
    ode = read_ode(with_signals(request['expr']))
    if len(ode.functions) > 1:
        raise UserError('Para un sistema, usa las pestañas Fase o Numérico.')
    form = plain_form(ode)
    if form.zero.has(sp.Heaviside, sp.DiracDelta):
        raise UserError('Con escalones o impulsos, usa la pestaña Laplace.')
    checks = {kind.id: _tested(kind, form) for kind in (FIRST_ORDER if form.order == 1 else HIGHER_ORDER)}
    chosen = request.get('method')
    general, kind = _first_that_works(ode, form, checks, chosen)
    wanted = conditions_of(ode)
    slots = dict(zip(form.slots, ['y'] if form.order == 1 else (f'y{k}' for k in range(form.order))))
    data = {
        'checks': list(checks.values()),
        'method': kind.id if kind else '',
        'methodName': general.technique if general else 'numérico',
        'order': form.order,
        'linear': bool(form.linear or form.first and checks['linear']['ok']),
        'x': form.x.name,
        'y': form.y.name,
        'rhsJs': drawn(form.highest, {form.x: 'x', **slots}),
        'ics': [[order, _real(point), _real(value)] for order, point, value in wanted],
    }
    warnings = letters_warning(sp.Tuple(form.zero, *(sp.Tuple(*one) for one in wanted)), form.x, *form.slots)
    if chosen in checks and chosen != data['method']:
        warnings.append(f'Como «{checks[chosen]["name"]}» no llego a una fórmula.')
    if general is None:
        return data, [], ['No conozco un método que la resuelva con fórmulas.', *warnings]

    is_confirmed = check(general, ode, form.y)
    final = _as_shown(general, ode, form)
    data |= _general(final, form)
    if wanted:
        try:
            particular = _as_shown(_particular(general, ode, form), ode, form)
            is_confirmed = check(particular, ode, form.y) and is_confirmed
            data |= _particular_fields(particular, final, wanted, form)
            final = particular
        except UserError as problem:
            warnings.append(str(problem))
    conclude(final, ode, form.y)
    shape = 'implicit' if general.implicit else 'parametric' if general.parametric else None
    data['verify'] = shape or ('ok' if is_confirmed else 'unknown')
    return data, final.steps, [*final.warnings, *warnings]


def _tested(kind, form):
    fits, why = within(PATIENCE, lambda: kind.test(form), (False, r'\text{no he podido decidirlo}'))
    return {'id': kind.id, 'name': kind.name, 'ok': bool(fits), 'why': why}


def _first_that_works(ode, form, checks, chosen):
    """A type whose method fails is no longer offered, and says so in its check."""

    def attempt(types):
        try:
            found, kind = solve_ode(ode, form, types)
            if found is not None:
                check(found, ode, form.y)
            return found, kind
        except (UserError, NotImplementedError, sp.PolynomialError):
            return None, None

    for kind in sorted(types_for(form), key=lambda kind: kind.id != chosen):
        if checks[kind.id]['ok']:
            found, used = within(PATIENCE, lambda: attempt([kind]), (None, None))
            if used is kind:
                return found, kind
            checks[kind.id]['ok'] = False
            checks[kind.id]['why'] += r'\text{, pero el método no llega a una fórmula}'
    on_sides = types_for(form) if sides_of(form, ode) != [form] else []  # |y| + x is linear on each side only
    return within(PATIENCE, lambda: attempt(on_sides), (None, None))[0], None


def _general(solutions, form):
    x, y = form.x, form.y
    names = {x: 'x', **{letter: f'C{i + 1}' for i, letter in enumerate(solutions.constants)}}
    return {
        'general': said(replace(solutions, singular=[]), y),
        'singular': [singular_latex(y, value) for value in solutions.singular],
        'consts': list(names.values())[1:],
        'generalJs': _all_drawn(solutions.explicit, names),
        'singularJs': _all_drawn(members(solutions.singular, range(-9, 10)), {x: 'x'}),
        'implicitJs': solutions.implicit and drawn(level_function(solutions.implicit), {x: 'x', y: 'y'}),
        'paramJs': next(iter(_curves(solutions, form)), None),
    }


def _as_shown(found, ode, form):
    solutions = _copy(found)
    go_on(solutions, ode, form.y)
    return solutions


def _copy(found):
    return replace(found, steps=deepcopy(found.steps), warnings=list(found.warnings))


def _particular(general, ode, form):
    solutions = _copy(general)
    if within(PATIENCE, lambda: apply_conditions(solutions, ode, form), False) is False:
        raise UserError('No he podido imponer las condiciones a la solución general.')
    return solutions


def _particular_fields(solutions, general, wanted, form):
    x, y = form.x, form.y
    fields = {
        'particular': said(solutions, y),
        'particularJs': _all_drawn([*solutions.explicit, *solutions.singular], {x: 'x'}),
        'particularSpans': solutions.spans,
        'particularParamJs': _curves(solutions, form),
    }
    level = level_function(general.implicit) if solutions.implicit else None
    if level is not None:
        fields['implicitC'] = _real(level.subs({x: wanted[0][1], y: wanted[0][2]}))
    return fields


def _curves(solutions, form):
    names = {form.slope_letter: 'p', solutions.constants[0]: 'C1'}
    texts = [[drawn(value, names) for _, value in curve] for curve in solutions.parametric]
    return [{'x': x, 'y': y} for x, y in texts if x and y]


def _all_drawn(values, names):
    return [text for value in values if (text := drawn(value, names))]


def _real(expression):
    value = None if expression.free_symbols else value_at(expression, {})
    return float(value) if isinstance(value, (int, float)) else None
