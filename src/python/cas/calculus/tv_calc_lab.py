"""The calculus tools: one operation, `calc_lab`, with a tool for each `sub`."""

from tv_core import UserError

# tool → module; its function is `op_` + the tool's name.
SUBS = {
    sub: module
    for module, subs in {
        'tv_calc_lab_fn': 'analyze',
        'tv_calc_lab_pw': 'piecewise',
        'tv_calc_lab_der': 'diff_def implicit logdiff inverse_diff param_diff leibniz higher tangent',
        'tv_calc_lab_thm': 'theorem linear',
        'tv_calc_lab_app': 'related optimize kinematics marginal',
        'tv_calc_lab_seq': 'sequence recurrence',
        'tv_calc_lab_int': 'int_tech int_definite partial riemann improper int_apply',
        'tv_calc_lab_area': 'area',
        'tv_calc_lab_vol': 'volume',
    }.items()
    for sub in subs.split()
}


def op_calc_lab(request):
    import tavelo_cas

    sub = request.get('sub')
    if sub not in SUBS:
        raise UserError(f'Herramienta de cálculo desconocida: {sub}')
    return tavelo_cas.find(SUBS[sub], f'op_{sub}')(request)
