"""Cauchy–Riemann: whether a complex function has a derivative, and the harmonic conjugate of a real one."""

import random

import sympy as sp
from sympy import I, S

from tv_core import UserError, parse, result, same_value, split_top, step, sym, to_latex as L
from tv_foreign_text import UNFIT

X, Y = sym('x'), sym('y')


def op_cr(request):
    """`expr`: f(z), or its real and imaginary parts u, v; `var`: the complex variable, z unless given."""
    name = str(request.get('var') or '').strip() or 'z'
    z = sym(name, True)
    text = str(request.get('expr') or '')
    parts = split_top(text)
    f = None
    if len(parts) == 2:
        u, v = (parse(part) for part in parts)
        shown = u + I * v
        steps = [step('Partes real e imaginaria', rf'u = {L(u)},\quad v = {L(v)}')]
    else:
        f = shown = parse(text, complex_names=(name,))
        whole = sp.expand(f.subs(z, X + I * Y), complex=True)
        u, v = (sp.simplify(part) for part in whole.as_real_imag())
        steps = [
            step(
                f'Escribir {name} = x + iy',
                rf'f(x+iy) = {L(sp.simplify(whole))},\quad u = {L(u)},\quad v = {L(v)}',
                'u = Re f y v = Im f, con x, y reales.',
            )
        ]
    if (u.free_symbols | v.free_symbols) - {X, Y}:
        raise UserError(f'Usa solo x, y (o la variable compleja {name}).')
    typed = rf'\text{{Cauchy-Riemann: }} {L(shown)}'

    ux, uy, vx, vy = (sp.simplify(sp.diff(part, letter)) for part in (u, v) for letter in (X, Y))
    first, second = sp.simplify(ux - vy), sp.simplify(uy + vx)
    steps += [
        step('Derivadas parciales', rf'u_x = {L(ux)},\ u_y = {L(uy)},\ v_x = {L(vx)},\ v_y = {L(vy)}'),
        step(
            'Ecuaciones de Cauchy-Riemann',
            r'u_x = v_y,\qquad u_y = -v_x',
            'Condición necesaria de derivabilidad compleja; con parciales continuas también es suficiente.',
        ),
        step('Comprobar', rf'u_x - v_y = {L(first)},\qquad u_y + v_x = {L(second)}'),
    ]
    if first == 0 and second == 0:
        derivative = sp.simplify((ux + I * vx).subs({X: z, Y: 0}, simultaneous=True))
        latex = f"f'({name}) = {L(derivative)}"
        steps.append(
            step(
                'Holomorfa',
                rf"f'({name}) = u_x + i\,v_x = {L(derivative)}",
                f'Se cumplen en todo punto y las parciales son continuas: f es holomorfa donde está definida. '
                f'f′ se escribe en {name} poniendo x = {name}, y = 0.',
            )
        )
        if f is not None and _differ(sp.diff(f, z), derivative, z):
            raise UserError(UNFIT)
        return result(derivative, latex=latex, numeric=False, inputLatex=typed, steps=steps)

    points = _where_both_vanish(first, second)
    said = r',\ '.join(rf'(x, y) = ({L(point.get(X, X))}, {L(point.get(Y, Y))})' for point in points) or r'\varnothing'
    steps.append(
        step(
            'Dónde se cumplen',
            said,
            'Fuera de ese conjunto f no es derivable. Si se cumplen solo en puntos o curvas, f es derivable '
            'allí pero no es holomorfa en ningún abierto.',
        )
    )
    return result(
        S.Zero,
        text='no holomorfa',
        latex=rf'\text{{no es holomorfa; C-R solo en }} {said}',
        numeric=False,
        inputLatex=typed,
        steps=steps,
    )


def op_harmonic(request):
    """`expr`: u(x, y). Gives v with u + iv holomorphic."""
    u = parse(str(request.get('expr') or ''))
    if u.free_symbols - {X, Y}:
        raise UserError('u debe depender solo de x e y.')
    typed = rf'\text{{Armónica conjugada de }} {L(u)}'
    laplacian = sp.simplify(sp.diff(u, X, 2) + sp.diff(u, Y, 2))
    steps = [
        step(
            'Laplaciano',
            rf'\Delta u = u_{{xx}} + u_{{yy}} = {L(laplacian)}',
            'u es armónica si Δu = 0; solo entonces tiene armónica conjugada.',
        )
    ]
    if laplacian != 0:
        return result(
            S.Zero,
            text='no armónica',
            latex=rf'\Delta u = {L(laplacian)} \neq 0:\ \text{{no es armónica}}',
            numeric=False,
            inputLatex=typed,
            steps=steps,
        )
    ux, uy = sp.diff(u, X), sp.diff(u, Y)
    start = sp.integrate(ux, Y)
    steps.append(
        step(
            'Integrar v_y = u_x',
            rf'v = \int {L(ux)}\,dy = {L(start)} + \varphi(x)',
            'Primera ecuación de Cauchy-Riemann: v_y = u_x.',
        )
    )
    slope = sp.simplify(-uy - sp.diff(start, X))
    if slope.has(Y):
        raise UserError('No se pudo separar φ(x): revisa la función.')
    phi = sp.integrate(slope, X)
    steps.append(
        step(
            'Usar v_x = −u_y',
            rf"\varphi'(x) = {L(slope)} \;\Rightarrow\; \varphi(x) = {L(phi)} + C",
            'Segunda ecuación: v_x = −u_y determina φ salvo una constante.',
        )
    )
    v = sp.simplify(start + phi)
    z = sym('z', True)
    f = sp.simplify((u + I * v).subs({X: z, Y: 0}, simultaneous=True))
    steps += [
        step('Armónica conjugada', f'v(x, y) = {L(v)} + C'),
        step('Función holomorfa', rf'f(z) = u + i\,v = {L(f)} + iC', 'Milne-Thomson: f(z) = u(z, 0) + i·v(z, 0).'),
    ]
    if False in (same_value(sp.diff(v, Y), ux), same_value(sp.diff(v, X), -uy)):
        raise UserError(UNFIT)
    return result(v, latex=rf'v = {L(v)} + C,\quad f(z) = {L(f)}', numeric=False, inputLatex=typed, steps=steps)


def _where_both_vanish(first, second):
    try:
        return sp.solve([first, second], [X, Y], dict=True)
    except (NotImplementedError, ValueError, TypeError):
        return []


def _differ(a, b, z):
    """Compares two expressions in z at four points, always the same ones."""
    chance = random.Random(3)
    for _ in range(4):
        point = complex(chance.uniform(-2, 2), chance.uniform(-2, 2))
        try:
            one, other = (complex(side.subs(z, point).evalf()) for side in (a, b))
        except (TypeError, ValueError):
            continue
        if abs(one - other) > 1e-8 * max(1, abs(one)):
            return True
    return False
