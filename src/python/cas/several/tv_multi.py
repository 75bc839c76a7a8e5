"""The operation `multivar`: one tool, named in `sub`, on a function of several variables. Its data are LaTeX."""

import tv_multi_derivatives as derivatives
import tv_multi_extrema as extrema
from tv_core import UserError
from tv_multi_integral import integral
from tv_multi_limit import limit


def op_multivar(request):
    tool = TOOLS.get(request.get('sub'))
    if tool is None:
        raise UserError(f'Herramienta de varias variables desconocida: {request.get("sub")}')
    return {'ok': True, 'text': '', 'latex': '', 'steps': [], 'warnings': [], **tool(request)}


TOOLS = {
    'deriv': derivatives.deriv,
    'chain': derivatives.chain,
    'jacobian': derivatives.jacobian,
    'critical': extrema.critical,
    'lagrange': extrema.lagrange,
    'integral': integral,
    'limit': limit,
}
