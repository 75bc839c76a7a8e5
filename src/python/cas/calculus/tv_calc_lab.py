"""The calculus tools: one operation, `calc_lab`, with a tool for each `sub`."""

from tv_core import UserError

# tool → module; its function is `op_` + the tool's name.
SUBS = {
    sub: module
    for module, subs in {
        'tv_lab_analysis': 'analyze',
        'tv_lab_piecewise': 'piecewise',
        'tv_lab_definition': 'diff_def',
        'tv_lab_tangents': 'tangent linear',
        'tv_lab_rules': 'logdiff higher leibniz',
        'tv_lab_curves': 'implicit param_diff inverse_diff related',
        'tv_lab_theorems': 'theorem',
        'tv_lab_applications': 'optimize kinematics marginal',
        'tv_lab_primitives': 'int_tech partial',
        'tv_lab_definite': 'int_definite improper int_apply',
        'tv_lab_riemann': 'riemann',
        'tv_lab_solids': 'area volume',
        'tv_lab_sequences': 'sequence recurrence',
    }.items()
    for sub in subs.split()
}


def op_calc_lab(request):
    import tavelo_cas

    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Herramienta de cálculo desconocida: {sub}')
    return tavelo_cas.find(SUBS[sub], f'op_{sub}')(request)
