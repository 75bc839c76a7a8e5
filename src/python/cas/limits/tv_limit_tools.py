"""The family of tools `limits`: worked limits, asymptotes, discontinuities, and the ε-δ definition."""

from sympy import sin

from tv_asymptotes import asymptotes
from tv_board import equal
from tv_core import UserError, step
from tv_core import to_latex as L
from tv_discontinuities import discontinuities
from tv_epsilon_delta import epsilon_delta
from tv_limits import answer, read_limit


def op_limits(request):
    """The tool that `sub` names."""
    tools = {'steps': _worked_limit, 'asym': asymptotes, 'disc': discontinuities, 'epsdelta': epsilon_delta}
    tool = tools.get(request.get('sub') or 'steps')
    if tool is None:
        raise UserError(f'Herramienta de límites desconocida: {request.get("sub")}')
    return tool(request)


def _worked_limit(request):
    """A worked limit; sen x / x with its proof."""
    f, way, shown = read_limit(request)
    reply = answer(f, way, shown)
    if f == sin(way.x) / way.x and way.a == 0:
        reply['steps'] = _sine_proof(way, shown.latex)
    return reply


def _sine_proof(way, quotient):
    x = L(way.x)
    name = str(way.x)
    sides = {
        '+': step(
            'Límite por la derecha',
            equal(way.only('+').lim(quotient), '1'),
            f'cos {name} tiende a 1: la función queda atrapada entre 1 y 1 (teorema del emparedado).',
        ),
        '-': step(
            'Límite por la izquierda',
            equal(way.only('-').lim(quotient), '1'),
            f'Al cambiar {name} por −{name} el cociente no cambia: la gráfica es simétrica.',
        ),
    }
    proof = [
        step(
            'Indeterminación 0/0',
            rf'{quotient} \to \left[\frac{{0}}{{0}}\right]',
            'No hay nada que factorizar: se acota la función entre otras dos.',
        ),
        step(
            'Comparar áreas',
            rf'\sin {x} < {x} < \tan {x}',
            f'Para 0 < {name} < π/2, en el círculo de radio 1: el triángulo cabe en el sector, y el sector en el triángulo de la '
            'tangente.',
        ),
        step(
            'Despejar el cociente',
            rf'\cos {x} < {quotient} < 1',
            f'Se divide entre sen {name}, que es positivo, y se invierten las fracciones.',
        ),
        sides['+'],
    ]
    if way.side == '+':
        return proof
    proof.append(sides['-'])
    if way.side == '-':
        return proof
    table = rf'\begin{{array}}{{c|cc}}{x} & \pm 0.1 & \pm 0.01\\ \hline {quotient} & 0.99833 & 0.99998\end{{array}}'
    return [
        *proof,
        step('Tabla de valores', table, 'No demuestra nada, pero avisaría de un error.'),
        step('Conclusión', equal(way.lim(quotient), '1'), 'El límite existe solo si ambos laterales coinciden.'),
    ]
