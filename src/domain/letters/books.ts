/** Formulas as books print them, with a _ before each index: of one letter, or in brackets. A line that is misread is read by its like here. */
export const FORMULAS = `
# Física y tecnología
η = P_u/P_(ab)
V_(ca) = IR
E_(mp) = ρgV
I = I_(R1) + I_(R2)
V = V_(R1) + V_(R2) + V_(R3)
V = IR1 + IR2
I_(R1) = V/R1
m_i = m1x1 + m2x2
F1x1 + F2x2 = F3x3
I = I_(R1) + I_(R2) + I_(R3)
I_e = U/R_(ex)
I_i = (U - E)/R_i
W = CV²/2
P_m = Mw
A_v = V_o/V_i
A_v = V_o/V_(in)
V_o = -V_(in)R_f/R_(in)
V_(out) = V_(in)R2/(R1 + R2)
η = 1 - 1/r_c^k
V_(cc) = I_bR_b + V_(be)
V_(cc) = I_cR_c + V_(ce)
E = U + PV
n2 = n1Z1/Z2
F = Pr/R
U_S = U_ER2/(R1 + R2)
P = Vi
V = Ri
E = Ri
Q = e·A·σT^4
ΔT = iKm
ma = 20
m_a = 20
vt = 30
v_t = 30
V + e = Rt
V = e - ir
Q = k(T - T_a)
s = vt
V² = PR
T_(AB) sen α = P
F_x = F cos α
P_h = ρgh
-F_rd = 1/2mv_f^2 - 1/2mv0^2
(m_a + E)c_a(T_e - T_a) = m_xc_x(T_x - T_e)
(m1c+C)(T_e-T1)=m2c(T2-T_e)
(R_A + R_B)/2 = 50; R_A = 3R_B
(R1 + R2)I1 - R2I2 = V_S
(V_A - V_B)/R1 = V_B/R2 + V_B/R3
0 = 20 - at_f
0 = m_bv_b + m_cv_c
0 = m_bv_b + m_rv_r
0 = m_fv_f + m_bv_b; v_f = -m_bv_b/m_f
0 = v_(0y) - gt_s
0 = v0 - gt
0 = v0t sen α - 1/2gt^2
0,05L0 = ΔL
1 + KGH = 0
1/2 kx² = 1/2 mv²
1/2 mv_A^2 + mgh_A - F_rd = 1/2 mv_B^2
1/2 mv² - GMm/R = 0
1/2(M+m)V^2 = (M+m)gh
1/2kx^2 = mg(h + x)
1/2kx^2 = mgh
1/2mv_A^2 = mgh_B
1/2mv_A^2+mgh_A = 1/2mv_B^2+mgh_B
1/2mv_e^2 = GM_Tm/R_T
1/2mv_f^2 - 1/2mv_i^2 = -F_rd
1/2mv^2 = mcΔT + mL_f
1/2mv^2-GM_Tm/R_T=0
1/2mv0^2-GM_Tm/R_T = -GM_Tm/(R_T+h)
1/2v_p^2 - GM_S/r_p = 1/2v_a^2 - GM_S/r_a
1/d_o+1/d_i = 1/f
1/f = (n_L - 1)(1/R1 - 1/R2)
1/k_(eq) = 1/k1 + 1/k2
1/R_(eq) = 1/R_A + 1/R_B
1/R_p = 1/R2+1/R3
1/s_o+1/s_i=1/f
10 = 1000I_B + 0,7
1000gh = 50000
12 = I(R_A + R_B)
12 = IR_T
20 - 4I_A + 2I_B = 0; 6I_B - 2I_A = 10
200 - μmg = ma
20n_m = 60n_c
210000S0ε = 5000
2T - m_Ag = m_Aa_A; m_Bg - T = m_Ba_B; a_B = 2a_A
2T - P_B = m_Ba_B; P_A - T = m_Aa_A; a_A = 2a_B
300 = mgh
40 - F_r = 8a
4πr^2E = Q/ε0
4πr^3ρ/3 = Q_(int)
500b_F = 200b_R; b_F + b_R = 3
5c − 3cp = 5k
a = (F-F_r)/m
a = (v_f - v0)/t
a = (v_f-v_i)/t
a = (v_f^2-v0^2)/(2d)
A = (x1y2 − x2y1)/2
a = −Aw²·cos(wt)
a = 2(x - x0 - v0t)/t^2
A = CD/B
a = F_R/m
a = g sen α - μg cos α
A = v_(max)/ω
A = λN
a sen θ = mλ
a_(cp) = 4π^2r/T^2
a_(max) = Aω²
a_(max) = ω^2A
a_c = v²/r
a_c = v²/R
a_c = ω^2R
a_c=ω^2r
A_L = -d_i/d_o
A_L = s2/s1
a_m = (v_f - v0)/t
a_m = (v2 - v1)/(t2 - t1)
a_m=Δv/Δt
a_n = v^2/r
a_n = v^2/R
a_n = ω^2R
A_R = 2A cos(k(x1 - x2)/2)
a_t = (v_f - v_i)/t
a_T = sqrt(a_t^2 + a_n^2)
a_t = Δv/Δt
a_t=αR
a·h_a = b·h_b
a=(m_A-m_B)g/(m_A+m_B)
a=(m2g-μm1g)/(m1+m2)
a=(v_f-v0)/Δt
a=2(d-v_it)/t^2
A=A0e^(-λt)
A0 = λN0
A1r1 = A2r2
A1v1 = A2v2
A1V1 = A2V2
a² = a_t² + a_n²
ab = 2A
AB = C + D
An² + Bn = S
ap = 2t + 2b
at + b = 3; 2at + b = 5
at = v − u
Ax + By = 1; Bx − Ay = 2
ax = x + 1
B = I_T − C_F − C_V
B = mv/(qr)
B = PQ − C_F − C_VQ
B = μ0I/(2R)
B = μ0I/(2πd)
B = μ0nI
B = μ0NI/L
B = μH
B_C = X − M
B_C² = A_B² + A_C² − 2·A_B·A_C·cos A
B_T = B1 + B2
B=F/(qv)
B=μ0I/(2πr)
B1 = μ0I1/(2πx); B2 = μ0I2/(2π(d - x))
BIL = mg
C = 1/(2πfX_C)
C = aQ² + bQ + c
C = GE; E = R - HC
C = GR - GHC
c = nv
C = Q_C/(2πfV^2)
C = Q_c/(ωV^2)
C = ε_rε0A/d
C = ε0A/d
C = ε0S/d
C = ε0ε_rS/d
C_(eq) = C1+C2
C_(eq) = C1C2/(C1 + C2); Q = C_(eq)V
C_(eq)=C1C2/(C1+C2)
C_(OP) = Q_f/W
C_(OP) = T_f/(T_c - T_f)
C_(OP) = T_F/(T_C - T_F)
C_(OP)=Q_F/W
c_e = Q/(mΔT)
C_f = C_i(1+i)^n
C_p - C_v = nR
c_p = 4180
C_p-C_v=R
C_T = C1 + C2
c_x = m_ac_a(T_f - T_a)/(m_x(T_x - T_f))
C1V0 = (C1 + C2)V
C1V1 + C2V2 = (C1 + C2)V_f
C1V1 + C2V2 = C3(V1 + V2)
C1V1 = C2V2; V1 + V2 = V
C1V1+C2V2=C_fV_f; V_f=V1+V2
C1ΔT1 = C2ΔT2
cx + dy = f
d = (v_b + v_r)t1; d = (v_b - v_r)t2
d = (v_f^2-v_i^2)/(2a)
d = (v_i+v_f)t/2
D = a − bP; O = c + dP
d = v_it+at^2/2
d = v1t1; d = v2t2; t1 + t2 = t_T
d = vt + vT
d sen θ = mλ
d sen θ = nλ
d_ah_a = d_bh_b
d_B - d_A = nλ
d_B = F_Ad_A/F_B
D_e = D_p + 2m
D_e = m(z + 2)
d_e = m(z + 2)
d_i = fd_o/(d_o-f)
D_i = m(z - 2,5)
d_m=(m_A+m_B)/(V_A+V_B)
d_p = mz
D_p = mz
d_T = d1 + d2 + d3
d1 + d2 = d; v1t + v2t = d
d1h1=d2h2
D1n1 = D2n2
D1N1 = D2N2
Dx + Ey = F
dy = mλL
E = 1/2 CV²
E = 1/2 kA²
E = 1/2mω^2A^2
E = 1/2QV
E = BLv
E = d_l·V_c·g
E = d_lV_sg
E = d_LV_sg
E = d_fV_sg
E = d_lVg
e = e0 + v0t + 1/2 at²
E = Fl0/(AΔl)
E = FL0/(S0ΔL)
E = hf
E = I^2Rt
E = KnΦ
E = kq/d^2
E = kq/r^2
E = KQ/r^2
E = Kq/r²
E = KΦn
E = mc²
E = Pt; Q = I^2Rt
E = Q/(4πε0r^2)
E = RI^2t
e = v0t+1/2at^2
E = Vdg
E = VIt
e = vt
e = W/Q_C
E = γmc^2
E = Δmc^2
E = λ/(2πε0r)
E = ρ_(liq)V_(sum)g
E = ρ_fV_sg
E = ρ_LgV_s
E = ρ_LV_sg
E − P − T = ma
E_(BITDA) = V − C_V − G_F
E_(c1)+E_(p1) = E_(c2)+E_(p2)
E_(cA) − GMm/r_A = E_(cB) − GMm/r_B
E_(cA)+E_(pA)=E_(cB)+E_(pB)
E_(cf) - E_(ci) = F_Rd
E_(ci) + E_(pi) + W_(nc) = E_(cf) + E_(pf)
E_(ci)+E_(pi)=E_(cf)+E_(pf)
E_(cmax) = eV_f
E_(cmax) = hf - hf0
E_(cmax)=hf-W0
E_(cr) = 1/2 Iω²
E_(ER) = Q_f/W
E_(m0) = E_(mf)
E_(mA) = E_(mB)
E_(mf) - E_(mi) = W_(Fr)
E_(mf)-E_(mi) = -F_rd
E_(pe) = 1/2 kx²
E_(pel) = 1/2kΔx^2
E_(pg)=mgh
e_(ss) = 1/(1 + K_p)
e_A + e_B = d
E_a = mgL( cos(β) - cos(α))
E_A=Kq_A/r_A^2
E_C = (P_M − P)Q/2
E_c = (γ-1)mc^2
E_c = 1/2Iω^2
E_c = 1/2k(A^2-x^2)
E_c = 1/2mv_(CM)^2 + 1/2I_(CM)ω^2
E_c = 3/2k_BT
E_c = GMm/(2r)
E_c = h(f - f0)
E_c = hc/λ-hc/λ0
E_c=hf-W_e
E_c=mv²/2
E_e = Δmc²
E_e/A=Δm·c^2/A
E_k=1/2mv^2
E_m = -GM_Tm/(2r)
E_m = −GMm/(2r)
E_m=1/2kA^2
E_m=E_c+E_p
E_M=E_c+E_p
E_n = E_e/A
E_p = -GM_Tm/(R_T+h)
E_p = -GM_Tm/r
E_p = -GM_Tm/R_T
E_p = Kq1q2/r
E_p = KQq/r
E_p = mg(h_i - h_f)
E_p = mgh
E_p = qV
E_p=-GMm/r
E_T = E_A + E_B
E_T = E_c+E_p
E_T = E1+E2
E_T = sqrt(E_x^2 + E_y^2)
E_u = ηE_T
E_x = E_(1x) + E_(2x)
E_x = E1 cos α
e=(v_(2f)-v_(1f))/(v_(1i)-v_(2i))
E=dVg
E=Pt
E=ρVg
E1 = 4.44fN1Φ_(max)
ES=Q/ε0
eV = 1/2m_ev^2
eV_f = hf - W_e
eV_f = hf-W0
eV=1/2mv^2
eV0 = hf - W0
eV0 = hf − hf0
eV0=hf-W_(ext)
F - F_(BA) = m_Aa; F_(AB) = m_Ba
F - F_(r1) - F_(r2) = (m1 + m2)a
F - F12 = m1a; F21 - μm2g = m2a; F12 = F21
F - N = m1a; N = m2a
F - T - F_(r1) = m1a; T - F_(r2) = m2a
F - T - F_(rB) = m_B a; T - F_(rA) = m_A a
F - T = m1a; T = m2a
F - μmg = Ma; μmg = ma
F = (m_A + m_B)a
F = (m1 + m2)a; F_r = m2a; F_r = μ_em2g
F = (mv_f-mv_i)/t
f = 5qL^4/(384EI)
F = 6πηrv
F = ABC + AD
F = BIL sen α
F = BLI
F = D + B; Fz_F = Dx_D + Bx_B
F = Eq
F = ES0ε
F = f·v/(v − v_s)
F = GM_SM_T/d^2
F = GM_Tm/r^2
F = Gm1m2/d^2
F = GmM/R^2
F = ILB
F = IlB sen α
F = k1x1; F = k2x2; x = x1 + x2
F = KD^2
F = Kq1q2/d^2
F = KQ1Q2/d^2
F = kq1q2/r^2
F = Kq1q2/r²
F = kQq/d²
F = kx
F = kx; F = ma
F = kΔl
F = KΔL
F = L + V; Fz = Lx + Vy
F = m(v_f - v0)/Δt
F = ma
F = ma + mg
f = np/60
f = pn/60
F = pS
F = qvB
F_B = qvB
F = Rb_R/b_F
F = RB_R/B_F
F = Rr/d
F = ρghA
F = σS0
F − F_(AB) = m_A·a
F cos α - F_r = ma; N + F sen α = mg
F cos α - F_r = ma; N + F sen α = mg; F_r = μN
F cos α - F_r=ma
F cos α - μ(mg - F sen α) = ma
F cos α - μN = ma; N + F sen α = mg
F_(AB) = -F_(BA)
F_(AB) = Kq_Aq_B/r^2
F_(AB) = m_B a
F_(AB) = m_Ba
F_(AC) = Kq_Aq_C/r_(AC)^2
F_(av) = pπD^2/4
F_(cp)=mv^2/r
F_(EA) = nV_(at)/V_c
F_(el) = kx
f_(em)=I(R+r)
F_(max) = σ_RS0
F_(mm) = NI
F_(neta) = ma
F_(PA) = N_aV_a/V_c
F_(rd) = μ_dN
F_(re) = μ_eN
F_(ret) = pπ(D^2 - d^2)/4
F_(roz) = μmg
F_(roz) = μN
F_(Rx) = F_(1x) + F_(2x); F_(Ry) = F_(1y) + F_(2y)
F_A = P_A
F_a = PS_e - F_r
F_a = pSη
F_a = pπD^2/4 - F_r
F_A/S_A = F_B/S_B
F_Ad_A = F_Bd_B
F_c = ma_c
F_c = mv^2/r
F_c = mv^2/R
F_c = mω^2R
F_D = 1/2 C_DρAv^2
F_D = 1/2 ρC_DAv²
F_e = kq1q2/d^2
F_e = kx
F_e = kΔx
F_e = qE
F_e=Kq1q2/r^2
F_g = G·M·m/r^2
F_g = GM_Tm/r^2
F_g = Gm1m2/d^2
F_g = GMm/r^2
F_g = mg
F_H = γh_cA
f_k=μ_kN
F_m - F_r - P_x = ma
F_m = qvB
F_m − P_T = m_Ta
F_n = F_t - F_r - F_m
F_n = ma_n
F_N = mg
F_n = PS - F_r
f_n=nv/(2L)
f_o = f_f(v+v_o)/(v-v_f)
f_p = P/S
F_r = 6πηrv
F_R = F - F_r
f_R = f_F(v + v_R)/(v - v_F)
F_R = F1 + F2 - F3
F_R = ma
F_r = pπ(D^2 - d^2)/4
F_r = μ_kN
F_r = μ(mg - F sen α)
F_r = μmg
f_r = μN
F_r = μN
F_R^2 = F_x^2 + F_y^2
F_r=μ_cN
F_R=μN
F_R² = F1² + F2² + 2F1F2 cos α
f_s = μ_sN
F_T = ma
F_t = PS
F_v = 6πηrv
F_x = F cos α; F_y = F sen α
F_x = F_(AC) cos α + F_(BC) cos β
F_x = ma_x; F_y = ma_y
F_x = ρQ(v_(2x) - v_(1x))
F_x-F_r = ma
F_x-F_r=ma_x
F-F_(roz) = ma
F-P_x-F_r = ma
F-T = m1a; T-F_(r2) = m2a
F-T=m_Ba;T=m_Aa
F-μ1m1g-μ2(m1+m2)g=m2a2; μ1m1g=m1a1
F-μmg=ma
F·b_F = R·b_R
F/L=μ0I1I2/(2πd)
F/S = YΔL/L0
F=GM_Tm/(R_T+h)^2
F=Gm1m2/r^2
F=GMm/r²
F=KQq/r^2
F=kΔx
F=pA
F=qE
F=Qq/(4πε0r^2)
F1+F2=R; F1x=F2(d-x)
F12 = m2a
F12 = μ0I1I2L/(2πd)
F1d1 = F2d2
F1S2 = F2S1
F2 = F1S2/S1
Fa = Pb
Fb = M
Fb_F = Rb_R
FB_F = RB_R
Fd - μmgd = 1/2 mv²
Fd = 1/2mv_f^2-1/2mv0^2
Fd = Rr
Fd_F = Rd_R
Ft = mv - mv0
Ft = mv_f-mv0
Ft=mv_f-mv_i
FΔt = mv_f - mv_i
FΔt = mΔv
FΔt = Δp
g = g0R_T^2/(R_T+h)^2
g = GM_T/R_T²
g = GM/R²
g_h = g0R_T^2/(R_T + h)^2
g_h = GM_T/(R_T+h)^2
g_h=g0(R_T/(R_T+h))²
G_L = C - F + 1
g_L/g_T = M_LR_T^2/(M_TR_L^2)
g_L=GM_L/R_L^2
g_P = GM_P/R_P^2
g_x = g_A cos α
g=GM/r^2
g0 = GM_T/R_T^2
g0R_T^2 = GM_T
gh_A = 1/2v_B^2 + gh_B
GM_T/x² = GM_L/(d - x)²
GM_Tm/r^2 = mv^2/r
GM_Tm/r^2 = mω^2r
GM_Tm/r^2 = mω^2r; ω = 2π/T
GMm/r^2 = mv^2/r; v = 2πr/T
GMm/r²=mv²/r
GMT^2 = 4π^2r^3
gt^2 - 2vt + 2h = 0
h = 1/2gt1^2; h = v_st2; t1 + t2 = t
h = E_p/(mg)
h = gt^2/2
h = h_f + xh_(fg)
h = h0 + v0t - 1/2gt^2
H = kA(T_c-T_f)/L
H = NI/L
h = P/(ρg)
H = P/(ρgQ)
h = u + Pv
H_(BW) = F/S
h_(max) = v_(0y)^2/2g
h_(max)=v0^2/(2g)
H_(RB) = 130 - e
H_(RC) = 100 - e
h_A = h_B
H_B = 2F/(πD(D - sqrt(D^2 - d^2)))
H_B = F/(πDf)
H_B = F/S
h_f = 12
h_f = fLv^2/(2gD)
h_f = fLv²/(2Dg)
h_f = λLv^2/(2gD)
h_i/h_o=−d_i/d_o
H_m = z2 - z1 + h_f
H_V = 1,854F/d^2
H=kA(T_C-T_F)/L
hc/λ = W_(ext) + E_(cmax)
hc/λ = W_(ext) + eV_f
hc/λ = W_e + eV0
hc/λ1 = W0 + eV1; hc/λ2 = W0 + eV2
hf = E_i-E_f
hf = hf0 + eV_f
hf = hf0+E_c
hf = W + E_c
hf = W_(ext) + 1/2 mv²
hf = W_(ext)+E_(cmax)
hf=W0+E_c
Hl = NI
HL = NI
I = (ε - ε_m)/(R + r + r_m)
I = 1/12mL^2
I = 1/2MR^2
I = 2/5mR^2
I = bh^3/12
I = BLv/R
I = F/(BL)
I = Ft
I = I_(CM) + md^2
I = I_(CM)+Md^2
I = I_i + I_(ex)
I = I0 sen(ωt + φ)
I = I0e^(-t/(RC))
I = I0e^(-αx)
I = mr²
I = mv_f - mv_i
i = n_s/n_e
I = nE/(nr + R)
I = nev_dA
I = nqvA
I = P/(4πr^2)
I = V/R_T
i = z1z3/(z2z4)
I_(ab) = I_i + I_(exc)
I_(abs) = I_i + I_(exc)
I_(arr) = U/(R_i + R_a)
I_(ef) = V_(ef)/Z
I_(ex) = U/R_(ex)
I_(exc) = U/R_(exc)
I_(max) = sqrt(2)I_(ef)
I_A + I_B = I_C; V_A = I_AR_A + I_CR_C; V_B = I_BR_B + I_CR_C
I_A+I_B=I_C
I_aR_a = I_sR_s; I = I_a + I_s
I_Ar_A² = I_Br_B²
I_B = (V_(BB) - V_(BE))/R_B
I_C = (V_(CC) - V_(CE))/R_C
I_c = βI_b
I_C = βI_B
I_D = K(V_(GS) - V_T)^2
I_E = I_B + I_C
I_E = I_B + I_C; I_C = βI_B
I_GR_G=I_SR_S
I_i = (U - E)/(R_i + R_a)
I_iω_i=I_fω_f
I_L = P/( sqrt(3)V_L cos(φ))
I_N = V_(Th)/R_(Th)
I_O = I_G + md^2
I_T = I1 + I2; I1R1 = I2R2
I_T = I1+I2
i_T = i1i2
I_T = V_T/R_T
I_T = V/R_(eq)
I_T = V/R1 + V/R2 + V/R3
I_x = bh^3/12
I_Z = I_S - I_L
I^2Rt = mc_e(T_f - T_i)
I=FΔt
I=p_f-p_i
I1 = I2 + I3; ε1 = I1R1 + I2R2
I1 = I2 + I3; ε1 = I1R1 + I3R3; ε2 = I2R2 - I3R3
I1 = I2+I3; ε1 = I1R1+I3R3
I1R1 = I2R_x; I1R2 = I2R3
I1R1 = I2R2
I1R1 = I2R2; I2 = I_TR1/(R1 + R2)
I1r1^2 = I2r2^2
I1ω1 = I2ω2
Jα = T_m − T_r
k = mg/x
k = mg/Δl
k = mω^2
K_(CV) = E_p/S
K_(CV) = mg(H - h)/S
k_AA(T1 - T)/L_A = k_BA(T - T2)/L_B
K_p = 0.6K_(cr)
k(l-l0)=mg
k(L1-L0)=m1g; k(L2-L0)=m2g
k1(T1-T_x)/e1=k2(T_x-T2)/e2
k1x + k2x = mg
kA + kB = k(A + B)
Kq_A/x^2 = Kq_B/(d - x)^2
kx = mg
kx = mg; x = mg/k
kx^2 - 2mgx - 2mgh = 0
kx+E=mg
kΔL = mg
L = 2p_ir
L = gT^2/(4π^2)
L = L0(1+αΔT)
L = mvr
L = nλ/2
L = X_L/(2πf)
L_A(1 + α_AΔT) = L_B(1 + α_BΔT)
L_f = L0(1 + αΔT)
L=Iω
L=rmv sen α
L=μ0N²S/l
ln(N/N0) = -λt
M = -d_i/d_o
m = 2E_c/v^2
M = 4π^2r^3/(GT^2)
M = Fd
M = Fr
M = Fr^2/(Gm)
M = G1G2/(1 + G1G2H)
M = Iα
m = m_p + m_n
m = m0e^(-λt)
M = NISB sen α
M = P_u/ω
m = qE/g
M = Zm_p + Nm_n - Δm
m = ρV
m r_a v_a = m r_p v_p
M_(max) = qL^2/8
m_A + m_B = m_T; p_Am_A + p_Bm_B = p_mm_T
m_A + m_B = m; m_A/d_A + m_B/d_B = V
m_A·v_A = m_B·v_B
m_Aa + m_Ba = F − F_(rA) − F_(rB)
m_ac_a(20 - T_e) = m_hL_f + m_hc_aT_e
m_Ac_A(T_A-T_e)=m_Bc_B(T_e-T_B)
m_ac_a(T_e-T_a) = m_mc_m(T_m-T_e)
m_ac_a(T_f - T_a) = m_bc_b(T_b - T_f)
m_Ac_A(T_f − T_A) = m_Bc_B(T_B − T_f)
m_Ag - T1 = m_Aa; T1 - T2 - μm_Bg = m_Ba; T2 - m_Cg = m_Ca
m_Ag sen α - T = m_Aa; T - m_Bg sen β = m_Ba
m_Ag sen α - T=m_Aa
m_Ag-m_Bg = (m_A+m_B)a
m_Agh - μm_Bgh = 1/2(m_A + m_B)v^2
m_Av_(Ai)+m_Bv_(Bi) = m_Av_(Af)+m_Bv_(Bf)
m_Av_(Ai)² = m_Av_(Af)²
m_Av_(Ax) + m_Bv_(Bx) = (m_A + m_B)v_x; m_Av_(Ay) + m_Bv_(By) = (m_A + m_B)v_y
m_Av_A + m_Bv_B = (m_A + m_B)v_f
m_Av_A = m_Au_A + m_Bu_B; v_A = u_B - u_A
m_Av_A = m_Bv_B
m_Av_A+m_Bv_B=(m_A+m_B)v
M_Ax_A = M_Bx_B
m_B g - T = m_B a
m_Bg − T = m_Ba; T − μm_Ag = m_Aa
m_Bg-μm_Ag=(m_A+m_B)a
m_bv_b = (m_b + m_B)V
m_bv_b = (m_b + m_B)v_f
m_bv_b = (m_b + M)V
m_bv_b = (m_b + M)v_f
m_cv_c + m_pv_p = 0
M_f = PL/4
M_f = R_Ax - qx^2/2
m_hc_h(0 - T_h) + m_hL_f + m_hc_aT_f + m_ac_a(T_f - T_a) = 0
m_hL_f + m_hc_aT_f = m_ac_a(T_a - T_f)
m_hL_f+m_hc_a(T_f-0)=m_ac_a(T_a-T_f)
m_hL_f+m_hc_aT_e = m_ac_a(T_a-T_e)
M_i = KΦI_i
M_L = s2/s1
M_L = y2/y1
M_R=I_(CM)α
M_S=4π^2r^3/(GT^2)
M_T = g0R_T^2/G
M_T=gR_T^2/G
m_TC0 = m_LC_L + m_SC_S
m_Tg - kv = m_Ta
M_Tm/r_T² = M_Lm/r_L²
M_u = 60P_u/(2πn)
m_vL_v + m_vc_a(100 - T_f) = m_hL_f + m_hc_aT_f
m=E_p/(gh)
m=F_cR/v^2
M=FR
m1 + m2 = m; p1m1 + p2m2 = pm
m1(T_e - T1) = m2(T2 - T_e)
m1a1 = -k1x1 + k2(x2 - x1); m2a2 = -k2(x2 - x1)
m1c_(e1)(T_f - T1) + m2c_(e2)(T_f - T2) = 0
m1c(T_f - T1) + C_(cal)(T_f - T1) + m2c(T_f - T2) = 0
m1c1(T_f-T1)+m2c2(T_f-T2) = 0
m1c1(T1 - T_e) = m2c2(T_e - T2)
m1g - T = m1a1; 2T - m2g = m2a2; a1 = 2a2
m1g - T1 = m1a; T1 - T2 = m2a; T2 - m3g = m3a
m1g - T1 = m1a; T2 - m2g = m2a; (T1 - T2)R = Iα; a = αR
m1g - T1 = m1R1α; T2 - m2g = m2R2α; T1R1 - T2R2 = Iα
m1g - μm2g = (m1 + m2)a
m1gh = 1/2(m1 + m2)v^2 + m2gh
m1h1 + m2h2 = m3h3
m1l1 + m2l2 = (m1 + m2)l
M1n1 = M2n2
m1r1 = m2r2; r1 + r2 = d
m1u1+m2u2 = m1v1+m2v2
m1v_(1i)+m2v_(2i)=m1v_(1f)+m2v_(2f)
m1v01+m2v02 = m1v1+m2v2
m1v1 = m1u1 + m2u2; m1v1^2 = m1u1^2 + m2u2^2
m1v1+m2v2 = (m1+m2)v
m1v1+m2v2=(m1+m2)v_f
m1x + n1 = m2x + n2
m2g - m1g = (m1 + m2)a
m2g - m1g sen α - μm1g cos α = (m1 + m2)a
m2g - T = m2a
m2g - T = m2a; T - m1g sen α - μm1g cos α = m1a
m2g - T = m2a; T - m1g sen α = m1a
ma+bv+kx=0
Mg - T = Ma; T - mg = ma
Mg - T = Ma; T = ma; a = Mg/(M + m)
mg - T = ma; TR = 1/2MR^2a/R
mg - T = ma; TR = Iα
mg - T = ma; TR = Iα; I = 1/2MR^2; a = αR
Mg - T1 = Ma; T2 - mg = ma; (T1 - T2)R = Iα
mg + T_A = mv_A^2/L; T_B - mg = mv_B^2/L; 1/2mv_B^2 = 1/2mv_A^2 + 2mgL
mg = ρ_aV_sg
mg = ρ_lV_sg
Mg − T = Ma
mg sen a - F_r = ma
mg sen α - F_r = ma; F_rR = Iα; a = αR
mg sen α - F_r = ma; N = mg cos α; F_r = μN
mg sen α - μ_cmg cos α = ma
Mg sen α - μMg cos α - T = Ma; T - mg = ma
mg sen α − μmg cos α = ma
mg(h - 2R) = 1/2 mv²
mgh - μmgd = 1/2mv^2
mgh = 1/2 mv²
mgh = 1/2mv^2 + 1/2Iω^2
mgh = mcΔT
mgh − F_rd = 1/2 mv_f²
mgh_A = 1/2mv_B^2+mgh_B
mgh_A = mgh_B + 1/2mv^2
mgh_A=1/2mv_B^2
mgh_i + 1/2 mv_i² = 1/2 mv_f²
mgh_i+1/2mv_i^2 = mgh_f+1/2mv_f^2
mgh-F_rd = 1/2mv^2
mgh=1/2mv^2+1/2Iω^2; v=ωR
mgl(1 - cos α) = 1/2mv^2
MgR = Iα + MR^2α
mh1 + Q = mh2 + W
mL_f + mcT_f = Mc(T0 - T_f)
mL_f = Mc(T0 - T_f)
mn = 6; m + n = 5
mP_c = P_ut/η
mr_av_a = mr_pv_p
mv = (M + m)V; 1/2(M + m)V^2 = (M + m)gh
mv = (m + M)V; V^2 = 2μgd
mv = (M+m)v_f
mv = m1v1 + m2v2
MV = mv; 1/2MV^2 + 1/2mv^2 = 1/2kx^2
Mv_(CM) = m1v1 + m2v2
mv_pr_p = mv_ar_a
MV+mv = 0
mv0 = (m + M)v
mv0 = (m + M)V
mv0 = mv1 cos α + Mv2 cos β; 0 = mv1 sen α - Mv2 sen β
mv²/R = μmg
mvr = nh/(2π)
mx + m = 6; mx − m = 2
N - mg = ma; N = m(g + a)
N - P = ma
N + F_y - P = 0
N + F_y = mg
n = 1000V_c/(πD)
N = BL/(μ0I)
N = F_r
N = mg − F sen α
N = mN_A/M
N = N_oe^(−λt)
n = n_s(1 - s)
N = P_y
N_(PSHd) = h_a - h_g - h_p - h_v
n_(vidrio)=c/v
N_A + N_B = mg; N_Ad1 = N_Bd2
n_a sen i = n_v sen r
n_a sen α = n_v sen β
N_A=m_Ag
n_Av_A = n_Bv_B
n_c = n_mD_m/D_c
n_ed_e = n_sd_s
n_ez_e = n_sz_s
n_i sen θ_i = n_r sen θ_r
n_mD_m = n_cD_c
n_mZ_m = n_cZ_c
N_pV_s=N_sV_p
n_s = 60f/p
N-mg=ma
N-P=ma_y
N+mg=mv²/R
N=N0e^(-λt)
n1d1 = n2d2
N1I1 = N2I2
n1z1 = n2z2
n1λ1 = n2λ2
n2 = n1d1/d2
N2 = N1D1/D2
n4 = n1z1z3/(z2z4)
nλ_n = λ0
P = 2πnM/60
P = 3U_fI_f cos(φ)
P = 3V_fI_f cos(φ)
P = C_(Mg)(1 + m)
p = dgh
P = dgh
P = eσAT^4
P = Fv
P = mgh/t
p = mv
P = Mω
P = P_(atm)+ρgh
p = p0 + ρgh
P = P0 + ρgh
P = pQ
P = Qp/η
P = RI^2
P = sqrt(3)V_LI_L cos φ
P = UI
P = V_(ef)I_(ef) cos φ
P = VI cos φ
P = VI; V = IR; P = I^2R
P = γQH
P = εI
p = πm
p = ρgh
P = ρgh
P = ρgQH
P = ρgQH/η
P_(1x) - T = m1a; T - P_(2x) = m2a
P_(ab) = P_u + P_(cu) + P_(fe) + P_m
P_(ab) = P_u + P_(Cu) + P_(Fe) + P_m
P_(ab) = UI
P_(ab) = UI_(ab)
p_(abs) = 1 + p_(man)
P_(abs) = P_(atm) + P_(man)
P_(abs) = P_(atm) + P_(rel)
P_(abs) = P_u + P_p
p_(abs)=p_(atm)+p_(man)
P_(ap) = m(g + a)
P_(ap) = mg - E
P_(ap) = P-E
p_(atm) + ρgh = p_(gas)
P_(Ax) - T - F_(rA) = m_Aa; T - P_(Bx) - F_(rB) = m_Ba
P_(Ax) - T = m_A a; T - P_B = m_B a
P_(cr) = π^2EI/(KL)^2
P_(cr) = π^2EI/L^2
P_(Cu) = R_iI_i^2
P_(cu) = R_iI_i^2 + R_(ex)I_(ex)^2
P_(em) = EI_i
p_(ix)=p_(fx)
P_(ot) = W/t
P_(ot) = ρgQh
P_(xA) − T − F_(rA) = m_Aa
P_A - T = m_A a
P_A + 1/2ρv_A^2 = P_B + 1/2ρv_B^2
p_A + p_B = p_T; p_A = x_Ap_T; p_B = x_Bp_T
P_A + γ1h1 - γ2h2 = P_B
p_A + ρgh_A + 1/2ρv_A^2 = p_B + ρgh_B + 1/2ρv_B^2
P_A + ρgh_A = P_B + ρgh_B
P_a = m_ag; P_r = m_rg
P_a = mg-ρ_aVg
P_a = P - E
P_A = P_(atm) + dgh
P_A = P_(atm) + ρgh
P_A+ρgh_A = P_B+1/2ρv_B^2
p_A=p_B
P_A=V^2/R_A; P_B=V^2/R_B; P_T=P_A+P_B
p_AV = n_ART; p_BV = n_BRT; p_TV = n_TRT
P_AV_A + P_BV_B = P_f(V_A + V_B)
p_AV_A/T_A = p_BV_B/T_B
p_AV_A^γ = p_BV_B^γ
P_AV_A^γ = P_BV_B^γ
P_Ax=P_B(L-x)
P_B - P_A = ρg(h_B - h_A)
P_B - T = m_Ba; T - P_(xA) - F_r = m_Aa
P_B = γQH_B/η
P_b = ρgQH_m/η
p_B-p_A=ρg(h_B-h_A)
p_c = πm
P_C − T2 = m_Ca; T2 − T1 = m_Ba; T1 − P_A = m_Aa
P_D = V_(CE)I_C
P_f·V_f = P_i·V_i
P_g = εI; P_r = I^2r; P_g = P_u + P_r
p_i = p_f
P_L = mg_L
P_m = (C_AP_A + C_BP_B)/(C_A + C_B)
P_m = Fv_m
P_m = mgh/t
P_m = V_(ef)I_(ef) cos φ
P_m = W/Δt
p_m = ρ_(Hg)gh
P_R = I²R
P_t = mg sen α
P_T = P_(atm) + ρgh
P_T = VI_T; P1 = I1^2R1; P2 = I2^2R2; P_T = P1 + P2
P_T = x_AP_A + x_BP_B; x_A + x_B = 1
P_T/P_L = g_T/g_L
P_T=P1+P2
P_TV_T = (n_A + n_B)RT
P_u = Mω
P_u = ηP_(ab)
P_u = ηP_(abs)
P_u=ηP_T
P_x = mg sen α
P_x = mg sen α; P_y = mg cos α
P_x = P·sen α
P_x-F_(roz) = ma
P_x-F_r=ma
P_x=P sen α; P_y=P cos α
P_y = mg cos α
P_y = P·cos(α)
P=IV
P=mg
P=σAT^4
p0V0=p_fV_f
P1 - T = m1a; T - F_(r2) = m2a
p1 + 1/2ρv1^2 = p2 + 1/2ρv2^2
p1 + ρgh1 + 1/2ρv1^2 = p2 + ρgh2 + 1/2ρv2^2
P1 + ρgh1 = P2 + ρgh2
P1-T=m1a; T-P2=m2a
P1/γ + v1^2/(2g) + z1 = P2/γ + v2^2/(2g) + z2 + h_L
P1+1/2ρv1^2+ρgh1=P2+1/2ρv2^2+ρgh2
P1V1^γ = P2V2^γ
P2 - T = m2a
P2-P1 = ρg(h2-h1)
PA = DP
Pb_p = Rb_r
Pb_P = Rb_R
PB_P = RB_R
Pt = mc_eΔT
Pt = mcΔT
Pt = mgh
pt = mt + n
Pt1 = mcΔT; Pt2 = mL_v
pV = c_(te)
PV = mRT
PV = ZnRT
pV=nRT
PV=nRT
Px + 1
PX + QX = R
Q = 2c_e(T_f - 20)
Q = AR_h^(2/3)I^(1/2)/n
Q = Av
Q = AV
Q = C_dA sqrt(2gh)
q = Cε(1-e^(-t/(RC)))
Q = Er^2/K
Q = m·c_e·(T − T0)
Q = m·c_e·(T_f - T_i)
Q = mc_e(T_f-T0)
Q = mc_eΔT
Q = mC_eΔt
Q = mL_f
Q = nC_vΔT
Q = nVR_c
Q = nΔH_v
Q = P_CV
Q = RI^2t
Q = Sv
Q = UI sen φ
Q = VI sen φ
Q = vS
Q = πr^4ΔP/(8ηL)
Q_(abs) + Q_(ced) = 0; Q_(abs) = m1c(T_f - T1); Q_(ced) = m2c(T_f - T2)
Q_(abs)+Q_(ced)=0
Q_(BC) = nC_p(T_C - T_B)
Q_A + Q_B = 0
Q_A + Q_B = Q_T; Q_A/C_A = Q_B/C_B
Q_a + Q_m = 0; Q_a = m_ac_a(T_f - T_a); Q_m = m_mc_m(T_f - T_m)
Q_a = mP_c
Q_A+Q_B=Q; Q_A/C_A=Q_B/C_B
Q_C = P tg φ1 - P tg φ2
Q_c = W + Q_f; e = W/Q_c; e = 1 - T_f/T_c
Q_c = ωCU^2
Q_c=-Q_a
Q_f = Q_cT_f/T_c
Q_g + Q_p = 0; Q_g = m_ac_a(T_f - 20); Q_p = m_xc_x(T_f - 90)
Q_H = Q_L + W
Q_p=nC_pΔT
Q_T = mc_hΔT + mL_f
Q_T = mcΔT + mL_v
Q_T = Q1 + Q2 + Q3
Q_V = Sv
Q/t = kA(T_c - T_f)/L
Q/t = kAΔT/L
Q=CV
Q=I^2Rt
Q=It
Q=mc(T_f-T_i)
Q=mc(T_f-T_i)+mL_v
Q=mcΔT
Q=mL
Q=mL_v
Q1 = C1V; Q2 = C2V; Q_T = Q1 + Q2
q1 = Fr^2/(Kq2)
Q1 = mc_hΔT1; Q2 = mL_f; Q3 = mc_aΔT2; Q = Q1 + Q2 + Q3
q2 = Fr^2/(Kq1)
qBR = mv
qE = ma
qE = qvB
qE=mg
qEd = 1/2 mv²
qV = 1/2 mv²
qvB = mv^2/R
qΔV = 1/2mv^2
R = (V_(cc) - V_(LED))/I
r = GM_T/v_(orb)^2
R = mv/qB
R = PB_P/B_R
R = r0A^(1/3)
r = vT/(2π)
r = μ0I/(2πB)
R = ρl/A
R = ρl/S
R_(AB) = R_AR_B/(R_A + R_B)
R_(Ax) = 0; R_(Ay) + R_(By) = qL
R_(Ax) = T cos α; R_(Ay) + T sen α = P; TL sen α = PL/2
R_(Ay) + R_(By) = F1 + F2
R_(Ay) + R_(By) = P
R_(Ay) + R_(By) = P1 + P2
R_(eq) = R1 + R2; I = ε/(R_(eq) + r)
R_(eq) = R1+R2
R_(eq) = R1R2/(R1 + R2)
R_(eq) = R1R2/(R1 + R2); I_T = V/R_(eq)
R_(OI) = (G − I)/I
R_A + R_B = P + Q
R_A + R_B = P + Q; R_BL - PL/2 - Qx = 0
R_A + R_B = P; R_BL = Pa
R_A + R_B = P; R_BL = Pd
R_A + R_B = qL
R_A+R_B = mg; R_BL = mgL/2
R_A+R_B = P
r_av_a = r_pv_p
r_av_a = r_pv_p; 1/2v_a^2 - GM/r_a = 1/2v_p^2 - GM/r_p
R_B·L=P·L/2
R_BL = Pa
R_C = (V_u + V_(cc))/V_(cc)
R_c = (V_u + V_c)/V_c
R_C = (V_u + V_c)/V_c
R_e = vD/ν
R_e = ρvD/η
R_e = ρvD/μ
R_h = A/P_m
R_H = S_m/P_m
r_n = n^2a0
R_p = R_aR_b/(R_a + R_b)
R_p = R2R3/(R2 + R3); R_T = R1 + R_p; I_T = V/R_T
r_pmv_p = r_amv_a
R_S = (V_F - V_(LED))/I
r_s = 2GM/c^2
R_s = R1 + R2; R_p = R1R2/(R1 + R2)
R_s=I_gR_g/(I-I_g)
R_T = R0(1 + αT)
R_t = R0(1 + αΔt)
R_T = R1 + R2
R_T = R1 + R2 + R3; I = V/R_T; V1 = IR1; V2 = IR2; V3 = IR3
R_T = Z1Z3/(Z2Z4)
R_T=R1+R2+R3
R_T=R1R2/(R1+R2)
R_x = F_(1x) + F_(2x)
R_x = R2R3/R1
r^3 = GM_TT^2/(4π^2)
r=R_T+h
R=ρL/S
R1 + R2 = 9; R1R2/(R1 + R2) = 2
R1 = ρL1/S1; R2 = ρL2/S2; R1 = R2
R123=R1+R2R3/(R2+R3); 1/R_T=1/R123+1/R4
R1i + R2i = V
R1I1 + R3(I1 − I2) = V1
R1I1 + R3I3 = E1; R2I2 + R3I3 = E2
R1R_x = R2R3
R1R3 = R2R4
R23 = R2R3/(R2 + R3); R_(eq) = R1 + R23; I = V/R_(eq)
R23 = R2R3/(R2+R3)
RI^2t = mc(T_f - T0)
S = 2LP/(γeU)
S = 2ρLI cos(φ)/e
S = 2ρLI/ΔV
S = a + ar + ar²
S = ab + bc
S = AB + BC
S = sqrt(3)U_LI_L
S = UI
S = VI
S = πD(D - sqrt(D^2 - d^2))/2
S = πDf
S_Av_A = S_Bv_B
s^2 + 2ζω_ns + ω_n^2 = 0
s=φR
S1v1=S2v2
T - F_(rA) = m_Aa; F - T - F_(rB) = m_Ba
T - F_(rA) = m_Aa; m_Bg - T = m_Ba; F_(rA) = μN_A; N_A = m_Ag
T - F_r - P_x = m1a
T - m1g = m1a
T - m1g = m1a; m2g - T = m2a; a = (m2 - m1)g/(m1 + m2)
T - mg = mv^2/R
T - P_(1x) - F_(r1) = m1a; P2 - T = m2a
T - μm_Ag = m_Aa
t = (v + sqrt(v^2 - 2gh))/g
t = (x_(0B)-x_(0A))/(v_A-v_B)
T = 2m1m2g/(m1+m2)
t = 2v_A/a_B
T = 2π sqrt(I/(mgd))
T = 2πm/(qB)
t = d/(v_A+v_B)
T = G/(1 + GH)
t = γt0
T = μv^2
T cos α = mg
T sen α = Kq^2/d^2; T cos α = mg
T sen α = Kq1q2/r^2; T cos α = mg; r = 2L sen α
T sen α = mv^2/r
T sen α = mv^2/r; T cos α = mg
T sen θ = F_e; T cos θ = mg; F_e = Kq^2/d^2
T sen θ = qE; T cos θ = mg
T sen(θ) = mω^2r
T_(1x) = T_(2x)
T_(1x) = T_(2x); T_(1y) + T_(2y) = mg
T_(1x)=T_(2x);T_(1y)+T_(2y)=P
t_(max) = v_i/g
t_(vuelo) = 2v_(0y)/g
T_A - mg = mv_A^2/L
T_A - T_B = Iα/R
T_A = 2π/ω_A
T_A cos α - T_B cos β = 0; T_A sen α + T_B sen β = P
T_A cos α = T_B cos β
T_A sen α + T_B sen β = mg
T_A^2/R_A^3 = T_B^2/R_B^3
T_A²/r_A³ = T_B²/r_B³
T_e = (m_ac_aT_a + m_mc_mT_m)/(m_ac_a + m_mc_m)
T_e = (m1T1+m2T2)/(m1+m2)
T_f = (m_Ac_AT_A + m_Bc_BT_B)/(m_Ac_A + m_Bc_B)
T_f = (m1T1 + m2T2)/(m1 + m2)
T_F = 1,8T_C+32
T_f=(m1c1T1+m2c2T2)/(m1c1+m2c2)
T_K = T_C+273
t_s = 4/(ζω_n)
t_s=v0/g
T_T^2/r_T^3 = T_M^2/r_M^3
t_v = 2v0 sen(α)/g
t_v=2v_(0y)/g
T_x + T_y = 10; T_x − T_y = 2
T_x = F_e; T_y = mg
T_x = ma_c; T_y = mg; tg α = T_x/T_y
T_x = mv^2/r; T_y = mg
T_x = T cos α; T_y = T sen α
T_x = T·cos θ
T-F_(rA) = m_Aa
T-F_r=m1a; m2g-T=m2a; F_r=μm1g
T-m_Bg = m_Ba
T-mg = ma
T-P_(1x)-F_(r1) = m1a
T-μm1g = m1a; m2g-T = m2a
T^2 = 4π^2r^3/(GM_S)
T^2 = kr^3
T^2=4π^2r^3/(GM_T)
T=PV/(nR)
T−P_B=m_Ba;P_A−T=m_Aa
T1 - m_Ag = m_Aa; T2 - T1 - m_Bg = m_Ba
T1 - T2 - F_(r2) = m2a
T1 - T2 = m_Ba
T1 cos α = T2 cos β; T1 sen α + T2 sen β = mg
T1V1^(γ-1) = T2V2^(γ-1)
T² = 4π²r³/(GM)
tan α = F_y/F_x
tan α = v²/(Rg)
tg α = v_y/v_x
tg α = v^2/(rg)
tg θ=v^2/(gr)
TR = 1/2MR^2α
TR = Iα
Ts + 1 = 0
U = 1/2LI^2
U = 3/2 nRT
U = E + I(R_i + R_(ex))
U = E + R_iI_i
U = mgy
U = RI
U_b = E + R_iI_i
U_b = E + R_iI_i + 2U_e
U_L = sqrt(3)U_f
U_L = sqrt(3)U_F
U=1/2CV^2
ux + vy = w
V = -GM/r
v = √(3RT/M_m)
v = √(gR)
v = √(TL/m)
v = √(v_x² + v_y²)
v = √(μgR)
v = 2πr/T
v = 2πRf
V = A_B·h
v = at
v = Aω cos(ωt + φ)
v = Aω cos(ωt+φ0)
v = C sqrt(R_hS)
v = gt; h = 1/2gt^2
v = h/mλ
V = I_g(R_g + R_m)
V = IR
V = kq/r
V = KQ/r
v = L/(mr)
v = pn
v = qBR/m
V = R_A - qx
v = sqrt(2qV/m)
v = sqrt(a_cr)
v = sqrt(a_nR)
v = sqrt(F_cr/m)
V = V_A + V_B; ρV = ρ_AV_A + ρ_BV_B
v = v_f + x(v_g - v_f)
v = v0-gt
v = v0+at
v = ε/(BL)
v = λf
V = πD^2e/4
v = ωr
v = ωR
v_(0x) = v0 cos α
v_(0x) = v0 cos α; v_(0y) = v0 sen α
v_(0y) = gt_v/2
v_(0y) = v0 sen α
v_(1i)+v_(1f) = v_(2i)+v_(2f)
V_(ab) = E - Ir
V_(AB) = I_(AB)R_(AB)
V_(AB) = I1R1; V_(BC) = I2R2; V_(AC) = V_(AB) + V_(BC)
V_(AB) = IR
V_(AB) = IR_(AB)
V_(AB) = IR1
V_(AB) = V_A - V_B
V_(AB) = ε - Ir; V_(AB) = IR
v_(AB)=v_A-v_B
V_(AB)=ε-Ir
V_(BB) = I_BR_B + V_(BE)
V_(BB) = I_BR_B + V_(BE); V_(CC) = I_CR_C + V_(CE); I_C = βI_B
V_(BB) = R_BI_B + V_(BE)
V_(CC) = I_CR_C + V_(CE)
V_(CC) = I_CR_C + V_(CE) + I_ER_E
v_(CM) = (m_Av_A + m_Bv_B)/M_T
v_(CM) = sqrt(4gh/3)
v_(CM) = ωR
V_(ef) = I_(ef)Z
V_(ef) = V_(max)/√2
v_(esc) = sqrt(2g0R_T)
v_(esc) = sqrt(2GM/R)
v_(max) = Aω; a_(max) = Aω^2
v_(max) = sqrt(μgR)
v_(max)=Aω
v_(max)=sqrt(μgr)
v_(min) = sqrt(gR)
v_(orb) = sqrt(GM_T/(R_T + h))
v_(orb) = sqrt(GM/r)
v_(rel) = v_A+v_B
v_(rms)=√(3RT/M)
V_(Th)=I_NR_(Th)
V_A - I1R1 - I2R2 = V_B
V_A - V_B = IR_(AB); V_B - V_C = IR_(BC)
V_A + V_B = V; C_AV_A + C_BV_B = CV
v_A = -m_Bv_B/m_A
V_a = an
V_A = KQ/r_A
V_A = kq1/r1 + kq2/r2
V_A = Kq1/r1 + Kq2/r2
v_a = pzn
v_a = r_pv_p/r_a
V_A-V_B = Ed
V_A-V_B=IR
v_A·t_A = v_B·t_B
V_A=KQ1/r1+KQ2/r2
v_At = 1/2 a_Bt²
v_At = 300 - v_Bt
v_At = v_B(t - 2)
v_At = v_B(t-t0)
v_At+v_Bt=d
v_B = -m_Av_A/m_B
v_B = √(2g(h_A - h_B))
v_B = sqrt(v_A^2+2g(h_A-h_B))
V_b = ε - rI
v_B=sqrt(2gh_A)
v_B=v_(0B)+a_Bt
v_b² = v_r² + v_a²
V_C = V(1 - e^(-t/(RC)))
V_C = V0(1 - e^(-t/(RC)))
V_C = X_CI
v_c = πdn/1000
V_c = πDn/1000
v_ct = 1/2a_pt^2
v_e = √(2GM_T/R_T)
v_e = sqrt(2g0R_T)
v_e = sqrt(2GM/R)
v_e² = 2GM/r
V_f = (hf-W_(ext))/e
V_f = f_zzn
v_f = gt
v_f = sqrt(2gh)
v_f = v_i-gt
v_f = v_i+at
v_f^2 - v_i^2 = 2as
v_f^2 = v_i^2 + 2ae
v_f^2 = v_i^2-2gh
v_f^2 = v_i^2+2ad
v_f^2 = v0^2+2ad
v_f^2-v0^2 = 2ae
v_f=v0+at
v_f²=v_i²+2aΔx
V_L = 20
V_L = IX_L
V_L = sqrt(3)V_f
V_L = sqrt(3)V_F
v_m = (x2-x1)/(t2-t1)
v_m = d_T/t_T
v_m = Δx/Δt
v_m=e_T/t_T
V_o = -R_fV_i/R_i
V_o = -V_iR_f/R_i
v_o = √(GM/r)
v_o = sqrt(GM_T/(R_T+h))
v_o = sqrt(GM_T/r)
v_p = r_av_a/r_p
v_p t_p = v_m t_m
V_p/V_s = N_p/N_s
V_P=Kq1/r1+Kq2/r2
V_pI_p = V_sI_s; V_p/V_s = N_p/N_s
V_pI_p=V_sI_s
V_pN_s = V_sN_p
V_R + V_L + V_C = ε
V_R = IR; V_C = Q/C
V_R = RI; V_L = X_LI
V_R=IR; V_L=IX_L; V_C=IX_C
V_s = E/(ρ_Lg)
V_s = V_eR2/(R1 + R2)
V_s = V_pN_s/N_p
V_s/V_T = ρ_c/ρ_L
V_T = IR_T
V_T = NV_u
V_T = nπD^2L/4
V_T = V_(av) + V_(ret)
V_T = V_A + V_B
V_T = V_A + V_B + V_C; I = V_T/(R_A + R_B + R_C)
V_T = V1 + V2 + V3
V_T = V1+V2
V_T = πD^2LN/4
V_T=I_TR_T
v_x = v_(0x); v_y = -gt
v_x = v_(0x); v_y = v_(0y)-gt
v_x=v_r; v_y=v_b; d=v_bt; x=v_rt
v_y=v_(0y)-gt
v_y=v0 sen α - gt
v^2 - v0^2 = 2ad
v^2 = 2gh
v^2 = v0^2 + 2ax
v^2 = v0^2 + 2aΔx
v^2-v0^2=2as
v^2r = GM
v=(x_f-x_i)/(t_f-t_i)
v=gt
V=RI
v=sqrt(GM_T/r)
v=wr
v0 = sqrt(2gh_(max))
v0^2 = gx_(max)/ sen(2α)
V1 = I_TR1
V1 = R11I1 - R12I2; V2 = -R21I1 + R22I2
V1 = VR1/(R1 + R2)
V1=ε-I1r; V2=ε-I2r
V1I1 = V2I2
V1N2 = V2N1
v1S1 = v2S2
v1t = 500-v2t
v² = GM_S/r
v2 = S1v1/S2
VIt = mcΔT
W = -qΔV
W = E_(mB) - E_(mA)
W = F·Δx·cos(α)
W = F1x
W = Fd
W = Fe cos α
W = Fs
W = FΔx
W = GM_Tm(1/R_T-1/r)
W = GM_Tm(1/r1 - 1/r2)
W = GMm(1/R − 1/r)
w = mg
W = nRT ln(V_f/V_i)
W = nRT ln(V2/V1)
W = p(V_f - V_i)
W = Pt
W = pΔV
W = PΔV
W = Q_C - Q_F
W = Q_c-Q_f
W = Q_c(T_c - T_f)/T_c
W = q(V_A-V_B)
W = qV_A-qV_B
W = ΔE_c
W_(AB) = -qΔV
W_(AB) = E_(pA) - E_(pB)
W_(AB) = P_A(V_B - V_A)
W_(AB)=q(V_A-V_B)
W_(ext) = hf0
W_(FNC) = ΔE_m
W_(Fr) = -F_rd
W_(Fr) = -μmgd
W_(FR) = -μmgd
W_(FR) = ΔE_c
W_(Fr) = ΔE_m
W_(nc) = E_(mf) - E_(m0)
W_(nc) = ΔE_m
W_(neto) = W_T - W_B
W_(roz) = -F_(roz)d
W_(roz)=-μmgd
W_(total) = E_(cf)-E_(ci)
W_e = hc/λ0
W_e = hf0
W_F+W_(Fr)=E_(cB)−E_(cA)
W_N = 0
W_P = -ΔE_p
W_r = -F_rd
W_R = -F_rd
W_R = -F_Rd
W_r = -μmgd
W_T = ΔE_c
W_T=E_(cf)-E_(ci)
W=1/2mv_f^2-1/2mv_i^2
x + y = m; ax + by = cm
x = (af − cd)/(ab − bd)
x = (mg + sqrt(m^2g^2 + 2mghk))/k
x = A cos(ωt + φ)
x = A sen(ωt + φ0)
x = Ae^(-bt/2m) cos(ωt)
x = sqrt(2mgh/k)
x = v_(0x)·t
x = v_(0x)t
x = v_(0x)t; y = h - 1/2gt^2
x = v_(0x)t; y = h + v_(0y)t - 1/2gt^2
x = v_xt
x = v0 cos αt; y = v0 sen αt - 1/2gt^2
x = v0t cos α
x = vt
x = x0 + vt
x = x0+v_(0x)t
x = x0+v0t+1/2at^2
x_(0A)+v_At=x_(0B)+v_Bt
x_(cm) = (m_Ax_A + m_Bx_B)/(m_A + m_B); y_(cm) = (m_Ay_A + m_By_B)/(m_A + m_B)
x_(CM) = (m1x1+m2x2)/(m1+m2)
x_(max) = v0²sen(2α)/g
x_(max)=v_(0x)t_v
x_A = 100t; x_B = 400 - 60t
x_A = v_(0A)t + 1/2a_At^2; x_B = d - v_(0B)t - 1/2a_Bt^2; x_A = x_B
x_A = v_At
x_A = v_At; x_B = 1/2a_Bt^2
x_A = v_At; x_B = 300 - v_Bt
x_A = v_At; x_B = d - v_Bt
x_A = v_At; x_B = v_B(t - t0); x_A = x_B
x_A = x_(0A) + v_A t
x_A = x_(0A)+v_At; x_B = x_(0B)+v_Bt
x_A = x_B
x_B = 100 - v_Bt
x_B = d-v_Bt
X_C = 1/(ωC)
x_c = 5t; x_p = 1/2at^2
x_c = v_ct; x_p = 1/2a_pt^2
X_C=1/(2πfC)
x_c=v_ct; x_m=x0+v_mt; x_c=x_m
x_f = x_i + v_m(t_f - t_i)
x_f = x_i+v_it+1/2at^2
x_f = x0 + v0t + 1/2at^2
x_f = x0+vt
x_f=x_i+vt
X_L = 2πfL; X_C = 1/(2πfC)
X_L = Lω
X_L = ωL
X_L = ωL; X_C = 1/(ωC)
X_L=2πfL
x(t) = A cos(ωt+φ0)
x+y=100; p_xx+p_yy=100p
x=at^2+bt+c; v=2at+b
x1 = v1t; x2 = 1/2at^2; x1 = x2
x2 - x1 = nλ
y = A cos(ωt + φ0)
y = A sen(kx - ωt + φ0)
y = Ce^(2x)
y = h + vt - 1/2gt^2
y = h-1/2gt^2
y = h0 - 1/2 gt^2
y = qEx^2/(2mv0^2)
y = v_x x − 5x²
y = x tg α - gx^2/(2v_(0x)^2)
y = x tg α - gx^2/(2v_x^2)
y = x tg α - gx^2/(2v0^2 cos(α)^2)
y = y0 + v_(0y) t − 1/2 gt²
y = y0 + v0t - 1/2gt^2
y = y0+v_(0y)t-1/2gt^2
y_(max)=v_(0y)^2/(2g)
y_A = h - 1/2gt^2; y_B = v_(0B)t - 1/2gt^2
y_A = h - 1/2gt^2; y_B = v0t - 1/2gt^2; y_A = y_B
y_AP_T=x_AP_A
y_f=y_i+v_it-gt^2/2
y_p = y_c + I_(xx)/(y_cA)
y(x,t) = A sen(ωt-kx+φ0)
y(x,t) = A·sen(kx - ωt)
y=A sen(wt-kx)
y=h+v_(0y)t-gt^2/2
y1 = v01t - 1/2gt^2; y2 = v02(t - 2) - 1/2g(t - 2)^2
z = (x_m − μ)/(σ/√n)
z = D_p/m
Z = sqrt(R^2 + (X_L - X_C)^2); X_L = ωL; X_C = 1/ωC
Z = sqrt(R^2 + X_L^2)
Z=sqrt(R^2+(X_L-X_C)^2)
Z1n1 = Z2n2
Z1N1 = Z2N2
α = (ω_f-ω_i)/t
γ = C_p/C_v
δ = PL/(AE)
δ = PL^3/(48EI)
ΔL = FL/(EA)
ΔL = FL0/(A0E)
ΔL = FL0/(AE)
ΔL = FL0/(ES)
Δl = Fl0/(S0E)
ΔL = εL0
ΔL=αL0ΔT
ΔL1 = α1L1ΔT; ΔL2 = α2L2ΔT
Δm = Zm_p + (A - Z)m_n - m_N
Δm = Zm_p + (A - Z)m_n - M_N
Δm = Zm_p+Nm_n-m_N
Δm=Zm_p+(A-Z)m_n-M
Δp = p_f-p_i
ΔS = nC_p ln(T2/T1)
ΔS = nC_v ln(T_f/T_i)
ΔS = nC_v ln(T2/T1) + nR ln(V2/V1)
ΔS = Q/T
ΔT = Q/(mc_e)
Δt = γΔt0
ΔU = mc_v(T2 - T1)
ΔU = nC_vΔT
ΔU = Q - W
ΔU_(AB) = nC_v(T_B - T_A)
ΔV = V0γΔt
ΔV=Ed
Δx = v_mΔt
Δx = x_f − x_i
Δx = λD/d
ΔxΔp=h/(4π)
Δy = λD/d
Δφ = kΔx
ε = -LΔI/Δt
ε = -NΔΦ/Δt
ε = Blv
ε = BLv
ε = RI + rI
ε_(max) = NBSω
ε_x = (σ_x - νσ_y)/E
ε-ε_c=I(R+r+r_c)
ε=IR+Ir
ε=NBSω sen(ωt)
ε1=(R1+R3)I_a-R3I_b;-ε2=-R3I_a+(R2+R3)I_b
εI = I^2R + I^2r
η = 1 - T_f/T_c
η = E_(util)/E_(total)
η = P_u/P_(abs)
η = P_u/P_a
η = W_u/W_s
η = W/Q_c
η=1-Q_f/Q_c
η=1-T_F/T_C
η=P_u/P_t
θ = TL/(GJ)
θ = θ0+ω0t+1/2αt^2
θ_A = ω_At; θ_B = θ0 + ω_Bt
λ = h / sqrt(2mE_c)
λ = h/ sqrt(2meV)
λ = ln 2/T_s
λ = vT
λ_(max)T = 0,0029
λ_f - λ_i = h(1 - cos θ)/(m_ec)
λ=h/(m_ev)
λ0 = nλ
λf = c; F_R = ma; E = hf
λT = ln 2
μ = F_r/N
μ_e = tg α
μ=F_(roz)/(mg)
πr_A²v_A = πr_B²v_B
ρ = 3g/(4πGR)
ρ = mg(H - h)/S
ρ = nA/(V_cN_A)
ρ = nM/(N_Aa^3)
ρ = RS/L
ρ_agh_a = ρ_bgh_b
ρ_agV_s = mg
ρ_Ah_A = ρ_Bh_B
ρ_cV_c = ρ_LV_s
ρ_cV_cg = ρ_LV_sg
ρ_cV_cg=ρ_lV_sg
ρ_cVg = ρ_LV_sg
ρ_cVg=ρ_aV_sg
ρ_hVg = ρ_aV_sg
ρ1h1 = ρ2h2
σ = 2ε0E
σ = Eε
σ = My/I
σ_(adm) = σ_e/C_S
σ_(adm) = σ_e/n
σ_(adm) = σ_f/C_S
Σ_(Fx) = ma_x
σ_(max) = M_(max)c/I
σ_(max) = M_(max)y/I
Σ_F=ma
σ_t = σ_e/n
τ = Fr sen θ
τ = FR sen θ
τ = Iα
τ = RC
τ = Tr/J
τ = VQ/(Ib)
Φ = BS cos α
Φ = BS cos(ωt)
Φ = ES cos α
φ = M_tL/(GI_p)
Φ = NBS
Φ = NBS cos(ωt)
φ = φ0 + ω0t + 1/2 αt²
φ = ω0t+αt^2/2
φ_A = ω_At; φ_B = ω_Bt; φ_A - φ_B = 2π
φ=φ0+ωt
ω = 2πf
ω = ε_(max)/(NBS)
ω = ω0 + αt
ω_AR_A = ω_BR_B
ω_f = ω_i+αt
ω_f^2 = ω_i^2+2αθ
ω_f^2 = ω0^2 + 2αΔφ
ω_f^2 = ω0^2 + 2αθ
ω^2 = ω0^2 + 2αφ
ω0 = 1/√(LC)
ω1d1 = ω2d2
a_N = v²/R
a² = a_T² + a_N²
M_F = Fd
E_(cm) = 3/2kT
V_(R1) = IR1
V_(R2) = IR2
V = V_(R1) + V_(R2)
ε = V_(R1) + V_(R2) + V_(R3)
I = V_(R1)/R1
P_(R1) = I²R1
v = ωA cos(ωt + φ0)
a = -ω²A cos(ωt + φ0)

V = ZI
V = IZ
V_T = Z_TI
Z_L = jωL
Z_C = 1/(jωC)
Z_C = -j/(ωC)
Z = R + jX
Z_T = Z_R + Z_L + Z_C
R_(Ax) = 0; R_(Ay) + R_B = P; 6R_B = 30
T_(AB) = 2T_(AC); T_(AB) + T_(AC) = 30
T_(AB) sen α + T_(AC) sen β = P
F_(AB) + F_(AC) = 10; F_(AB) - F_(AC) = 2
V = wL/2 - wx
M = R_Ax - P(x - a)
T = T0 + (T_L - T0)x/L
θ_L = arcsen(n2/n1)
T = mg + mv²/L
T_(max) = mg + mv²/L
E_(mec) = E_c + E_p
E_(mec) = 1/2kA²
v_(media) = d/t
V_(mol) = V/n
I_(esf) = 2/5mR²
T_(min) = mv²/L - mg
E_(ct) = 1/2mv²
V_(pila) = IR + Ir
P_g = mg
V = λ/T
V = λf
W = Fe
P = σAeT^4
H = kAΔT/L
Q/t = kA(T2 - T1)/L
Z_(IN) = R + 1/(jωC)
Z_(RL) = R + jωL
Z_(RC) = R - j/(ωC)
# Química
(P + an²/V²)(V - nb) = nRT
0,1V_a = 0,25V_b
1,5V = n_ART + n_BRT
1/λ = R_H(1/n1² − 1/n2²)
25M_a = 0,1V_b
3V = 0,5RT
A = εbc
A = εlc
aM_aV_a = bM_bV_b
c = A/(εl)
C = m_s/V_D
c = λν
C_a = 0,5
c_aV_a = c_bV_b
C_aV_a = C_bV_b
C_cV_c = C_dV_d
C_iV_i = C_fV_f
C0α^2 + K_aα - K_a = 0
c1V1 = c2V2
C1V1 = C2V2
cα^2 + K_aα - K_a = 0
d = m_D/V_D
d = PM_m/(RT)
d = PM/RT
E = -ΔG/(nF)
E = E0 - RT/(nF)ln Q
E = hc/λ
E_(pila) = E_(cat) - E_(an)
E_(pila) = E_c - E_a
E_a = RT ln(A/k)
E_a = RT1T2 ln(k2/k1)/(T2 - T1)
E_c = 3/2kT
E_c = 3/2RT
E_n = -13,6/n^2
E_n = −R_H/n²
E=hν
E0 = E_(red) + E_(ox)
H = U + PV
hν = hν0 + 1/2mv^2
hν = W_(ext) + E_c
I = mnF/(Mt)
It = n_eF
It = nF
It = nFm/M
It = nzF
K = Ae^(-E_a/(RT))
k = Ae^(-E_a/RT)
K_(ps) = s²
K_a = C0α^2
K_a = c0α^2/(1 - α)
K_a = C0α^2/(1 - α)
K_a = Cα^2
K_a = cα^2/(1 - α)
K_a = K_w/K_b
K_a = x^2/(0,1 - x)
K_a = x^2/(c - x)
K_a=x²/(C0−x)
K_aC = x²
K_aK_b = K_w
K_b = C_bα^2/(1 - α)
K_b = Cα²
K_c = 4x²/((a − x)(b − x))
K_c = cα²/(1 - α)
K_c = K_p/(RT)^2
K_c = m_dΔT/n_s
K_c = n0α^2/(V(1 - α))
K_c = nα^2/(V(1 - α))
K_c = x^2/(1 - x)^2
k_d/k_i = K_c
K_h = K_w/K_a
K_p = 4α^2P_T/(1 - α^2)
K_p = K_c(RT)^Δn
K_p = K_cRT
K_p = K_xP^(Δn)
K_p = P_C^2/(P_AP_B)
K_p = α^2P/(1 - α^2)
K_p=p_(NH3)²/(p_(N2)p_(H2)³)
K_s = s^2
kt = ln(C0/C)
ln(K2/K1) = ΔH/R(1/T1 - 1/T2)
ln(k2/k1)=(E_a/R)(1/T1−1/T2)
ln(P2/P1) = ΔH_v/R(1/T1 - 1/T2)
M = 10dp/M_m
M = 10dr/P_M
M = 10ρP/M_m
m = cVM
M = dRT/P
m = dV
m = E_qIt/96500
m = E_qIt/F
m = M_(at)It/(nF)
m = M_mIt/(nF)
m = M_mIt/(zF)
M = m/(M_mV)
M = m/(P_MV)
m = MIt/nF
m = MVM_m
m = MVP_M
m = n_s/m_(disolv)
m = n_s/m_d
M = n_s/V
M = n_s/V_d
M = n_s/V_D
m = nM
m = nM_m
m = NM/N_A
m = nP_M
m = P_(eq)It/96500
m = P_(eq)It/F
m = PVM/RT
m = ΔT_c/K_c
M = π/(RT)
M_(at) = (A1p1 + A2p2)/100
m_(at) = (m1p1 + m2p2)/100
m_(CO2) = 44n_(CO2)
m_A + m_B = m_C + m_D
m_A + m_B = m_T; m_A/M_A + m_B/M_B = n_T
M_a = (m1p1 + m2p2)/100
m_A/M_A + m_B/M_B = n_T
M_A=(A1p1+A2p2)/100
m_ac_a(T_f - 20) + m_mc_m(T_f - 100) = 0
M_aV_a = M_bV_b
M_AV_A=M_BV_B
M_b = V_aM_a/V_b
M_cV_c = M_dV_d
m_D = m_s + m_d
M_f = (M1V1 + M2V2)/(V1 + V2)
M_fV_f = M1V1 + M2V2
M_m = dRT/P
M_m = K_cm_s/(ΔTm_d)
m_p = (m1x1 + m2x2)/100
m_R = m_P
m_r = Rm_t/100
m_s = 0,96dV
m_s = cV
m_s = dVr/100
m_s = MVM_m
M_T = (M1V1 + M2V2)/(V1 + V2)
M_x = m_x/n_x
m1c1(T1 - T_(eq)) = m2c2(T_(eq) - T2)
M1V1 = M2V2
mc_aΔT=nΔH
n = m/M_m
n = m/P_M
N = mN_A/M_m
n = MV
N = Mv
N = n_(eq)/V
n = N/N_A
N = nN_A
n = PV/RT
n = V/V_m
n_(HCl) = 2n_(Zn)
n_a = n_b
n_A = n_B
N_a = N_bV_b/V_a
n_A = X_An_T
N_A·V_A=N_B·V_B
n_A=m_A/M_A
n_AM_A + n_BM_B = m_T
n_aM_aV_a = n_bM_bV_b
N_aV_a = N_bV_b
n_i = n_f
n_s = MV
n_T = P_TV/(RT)
n_T=n_A+n_B
n_T=n0(1+α)
ne = It/F
P = P0x_d
P = x_AP_(0A) + x_BP_(0B)
P_(gas)=P_T-P_v
P_(H2) = P_T - P_(H2O)
p_(Ka) + p_(Kb) = p_(Kw)
p_(Ka) = −log K_a
p_(Ka)+p_(Kb)=14
P_A = P_(A0)X_A
P_A = P0X_A
P_A = x_A P_T
p_A = x_AP
P_A = x_AP_T
P_A = X_AP_T
P_A = χ_AP_T
P_AV = n_ART
P_AV_A = n_ART_A; P_BV_B = n_BRT_B
p_H + p_(OH) = 14
p_H = -log(cα)
p_H = (p_(Ka) - log C0)/2
p_H = 7 + 1/2 p_(Ka) + 1/2 log c
p_H = p_(Ka) + log(c_b/c_a)
p_H = p_(Ka) + log(C_b/C_a)
p_H = p_(Ka) + log(c_s/c_a)
p_H = p_(Ka) + log(C_s/C_a)
p_i = x_ip_T
P_i/T_i = P_f/T_f
p_iV = n_iRT
P_iV_i = P_fV_f
P_iV_i/T_i = P_fV_f/T_f
P_M = mRT/(PV)
P_s = 4s^3
P_T = (n_A + n_B)RT/V
P_T = P_(N2) + P_(O2)
P_T = P_A + P_B
P_T = p1 + p2 + p3
P_T=P_A+P_B+P_C
P_TV = (n_A + n_B)RT
P_TV = n_TRT
P_TV = n0(1 + α)RT
P_v = P0x_d
P_v = P0X_d
P_v = x_dP0
P0V0/T0 = P1V1/T1
P1V1 = n1RT1
P1V1 = n1RT1; P2V2 = n2RT2
P1V1/T1 = P2V2/T2
P1V1=P2V2
P1V1T2 = P2V2T1
PM = ρRT
PM_m = dRT
PM=dRT
PV = (m/M)RT
PV = 0,082nT
PV = mRT/M
PV = mRT/M_m
PVM = mRT
PVM_m = mRT
PΔV = ΔnRT
Q = mc_e(T_f - T_i)
Q = mC_eΔT
Q = mc_p(T2 - T1)
Q = nC_pΔT
Q = nΔH
Q = nΔH_c
Q_(ps) = K_(ps)
Q_c=K_c
Q_p = Q_v + PΔV
Q_P = Q_V + PΔV
Q_p = Q_v + ΔnRT
q_r=-(m_ac_aΔT+C_(cal)ΔT)
R = 100·m_(real)/m_(teo)
R = 100m_r/m_t
r = r_A + r_B
R_d = m_(real)/m_(teor)·100
r_n = a0n^2
t = mnF/(MI)
T = ΔH/ΔS
T_c = T0 - K_cm
T_e = 100 + K_em
T_e = ΔH/ΔS
T_f = T0 - K_cm
T2 = P2V2T1/(P1V1)
v = ka^2b
v = kC_AC_B
V = nV_m
v = sqrt(3RT/M)
v = V_(max)S/(K_m + S)
V_(ac)N_(ac) = V_bN_b
v_(cm) = sqrt(3RT/M)
V_(eq) = M_aV_a/M_b
V_(O2) = n_(O2)RT/P
V_a + V_b = 100; M_aV_a + M_bV_b = 50
v_A/v_B = √(M_B/M_A)
V_aM_a = V_bM_b
V_aM_aa = V_bM_bb
V_aN_a = V_bN_b
V_b = M_aV_a/M_b
V_c = M_dV_d/M_c
V_cM_c = V_dM_d
V_f = P_iV_iT_f/(T_iP_f)
V_i = C_fV_f/C_i
V=nRT/P
V1 = M2V2/M1
V1T2 = V2T1
V2 = P1V1/P2
x + y = 5; M_Ax + M_By = 200
x = cα
x_A = n_A/(n_A + n_B)
X_A = n_A/(n_A + n_B)
x_A = n_A/n_T
X_A = n_A/n_T
X_s = n_s/(n_s + n_d)
x^2 + K_ax - K_ac = 0
x^2 + K_ax - K_aC = 0
x^2 = K_a(c0 - x)
Z_(ef) = Z - S
Z_(ef) = Z - σ
ΔE = hc/λ
ΔE = hf
ΔE = hν
ΔG = -nFE
ΔG = -nFE_(pila)
ΔG = -nFE0
ΔG = -RT ln K
ΔG = -RT ln K_p
ΔG = ΔG0 + RT ln Q
ΔG = ΔH - TΔS
ΔH - TΔS = 0
ΔH = E_(ad) - E_(ai)
ΔH = ΔU + PΔV
ΔH = ΔU + ΔnRT
ΔH_f = ΔH_s + 1/2E_D + E_I + A_E + U
ΔH_f = ΔH_s + 1/2ΔH_d + E_I + A_E + U
ΔH_R = 2ΔH1 - ΔH2 + 3ΔH3
ΔH_r = E_(ad) - E_(ai)
ΔH_r = E_(rotos) - E_(form)
ΔH_r = E_a - E_(ainv)
ΔH_r = H_p - H_r
ΔH_R = H_P - H_R
ΔH_r = ΔH_p - ΔH_(re)
ΔH_r = ΔH_p - ΔH_d
ΔH_r = ΔH_p − ΔH_R
ΔH=ΔU+pΔV
ΔP = P0x_s
ΔP = P0X_s
ΔS = (ΔH - ΔG)/T
ΔS = Q_(rev)/T
ΔT_b = K_bm
ΔT_c = iK_cm
ΔT_c = K_cm
ΔT_c = K_cm_s/(M_mm_d)
ΔT_e = iK_em
ΔT_e = K_e·m
ΔT_e = K_em
ΔT_f = iK_fm
ΔT_f = K_fm
ΔU = Q - PΔV
ΔU = q + w
λ = h/mv
π = cRT
π = iMRT
π = MRT
πV=nRT
χ_A = n_A/(n_A + n_B)
q_p = ΔH
ΔU = q_v
m = QM/(nF)
m = QM/(zF)
K_c = c_Cc_D/(c_Ac_B)
E_(cm) = 3/2RT
E0_(pila) = E0_(cat) - E0_(an)
P = MRT
P = cRT
n = m/M_r
Q = nΔH_(vap)
Q = mΔH_(fus)
Q = mL_(fus)
Q = mL_(vap)
L_(vap) = Q/m
ΔH_(comb) = -Q/n
ΔH_r = ΔH_(prod) - ΔH_(reac)
ΔH_(sub) = ΔH_(fus) + ΔH_(vap)
ΔS_(univ) = ΔS_(sis) + ΔS_(ent)
ΔS_(vap) = ΔH_(vap)/T
ΔH_(sol) = ΔH_(ret) + ΔH_(hid)

r = kC_(A0)C_(B0)
v = kC_(A0)C_(B0)
# Economía y finanzas
A_n = (V_i - V_r)/n
B = (P - C_(Vu))Q - C_F
B_(AII) = PQ - C_(Vu)Q - C_F
G_G = M_B - B_N
M_d = kPY
V_M = NV_n
R_(MS) = P_(Mgx)/P_(Mgy)
M = Ci(1+i)^n
M = C_i(1+i)^n
a = Ci(1+i)^n/((1+i)^n-1)
-A + Q1/(1 + T_(IR)) + Q2/(1 + T_(IR))^2 = 0
(P_V - C_(Vu))Q = C_F + B
0 = -5000 + 3000/(1 + T_(IR)) + 4000/(1 + T_(IR))^2
1 + i = (1 + i_k)^k
100 - 4Q = C_(Mg)
1500 = 1200(1 + in)
25Q = 6000 + C_(Vu)Q
2x + 5y = 100; U_(Mx)/2 = U_(My)/5
600 = 5000it
a - 2bq1 - bq2 = c; a - bq1 - 2bq2 = c
a - bP = c + dP
a = (P_A - V_R)/n
a = (V_A - V_R)/n
a = Cr(1 + r)^t/((1 + r)^t - 1)
a = Di(1 + i)^n/((1 + i)^n - 1)
a = Dr(1 + r)^t/((1 + r)^t - 1)
a = I_k + A_k
A = P + P_N
A = P_N + P_C + P_(NC)
A_(ctivo) = P_(asivo) + N_(eto)
A_C + A_F = P_N + P_E
A_C = 2P_C; A_C - P_C = 5000
A_C+A_(NC)=P_N+P_C+P_(NC)
A_k = A1(1 + i)^(k - 1)
a_k = I_k + A_k
A_m = (V_A − V_R)/V_U
A_m = (V_C - V_R)/n
A_s = a - I_s
A_T = A_C + A_(NC)
A_T = A_C + A_F
A_T = P_N + P_T
A=A_C+A_(NC)
a=C0i/(1-(1+i)^(-n))
A1 = a - C0i
B = (P - c_v)Q - C_F
B = (p - c)q - C_F
B = p_Aq_A + p_Bq_B - C_T
B = p_xx + p_yy - cxy
B = PQ - C_F - C_V
B = pq - C_F - c_vq
B = PQ - C_F - c_vQ
B = pq - C_T
B = PQ - wL - rK
B_(AI) = 50000 - G_F
B_(AI) = B_(AII) - I
B_(AI)=B_(AII)-G_F
B_(AII)=V−C_V−C_F
B_(AT) = B_(AIT) - G_F
B_(eneficio) = I_(ngresos) - C_(ostes)
B_(eneficio) = I_(ngresos) - G_(astos)
B_(PA) = B_N/N
B_B = V_N - C_V
B_B=V_T−C_(MV)
B_I + I_(VA) = T_F
B_M=E+R
B_N = B_(AI) - 0,25B_(AI)
B_N = B_(AI) - I_S
B_N = B_(AI) - T
B_N = B_(AI) - tB_(AI)
B_N = B_(AI)(1 - t)
B_N = B_(AII) - G_F - I_S
B_N = I - G
B_N = R_(OE)F_P
B_T = I_T − C_T
B=I_T-C_T
B=PQ-(C_F+C_(Vu)Q)
C = 100I/(rt)
C = 50 + 0,75Y_d; Y_d = Y - T
C = C_a + 0,8Y_d
C = C_a + cY
C = C_a + P_(MC)Y
C = C_a + P_(MC)Y_d
C = C_A + P_(MC)Y_D
C = C0 + cY
C = C0 + cY_d
C = C0 + cY_d; Y_d = Y - T
C = wL + rK
C_(FMe) = C_F/Q
C_(Ma) = ΔC_T/ΔQ
C_(Me) = C_T/Q
C_(Mg) = 2Q + 10; I_(Mg) = 100 - 4Q
C_(Mg) = ΔC_T/ΔQ
C_(Mg) = ΔC/ΔQ
C_(Mg)=C_(Me)
C_(MPC) = K_eE/(E + D) + K_dD(1 - t)/(E + D)
C_(MPC) = k_eE/(E + D) + k_dD/(E + D)
C_(MV) = E_I + C - E_F
C_(MV) = I_I + C - I_F
C_(PPC) = k_d(1 - t)D/V + k_eE/V
C_(TMe) = C_T/Q
C_(TMe)=C_(FMe)+C_(VMe)
C_(VMe) = C_V/Q
C_(Vu) = (C_T - C_F)/Q
C_A = (V_I - V_R)/V_U
C_A = P_AQ
C_Ar_At + C_Br_Bt = I_T; C_A + C_B = C
C_C=A_C-P_C
C_D + C_I = C_T
C_F - C_I = C_Iin
C_F + C_VQ = PQ
C_F = 3000(1 + i)^n
C_f = a(1 + i)((1 + i)^n - 1)/i
C_f = C + Crt
C_f = C_i(1 + it)
C_F = C_I(1 + r)^t
C_f = C_i(1 + r/100)^t
C_f = C_i(1 + rt)
C_F = C_I(1 + rt/100)
C_f = C0 + C0it
C_f = C0(1 + i)^n
C_F/Q + C_V/Q = C_T/Q
C_F=C_(FU)Q
C_F=C_I·(1+i)^t
C_F=C_I(1+i)^n
C_F=C_I+I
C_L=(I_A+r)/P
C_M=C_T/Q
C_n - C0 = C0ni
C_n = 3000(1 + 0,04)^5
C_N = A - P
C_n = C0 + C0in
C_n = C0(1 + i)^n
C_n = C0(1 + in)
C_n = C0(1 + ni)
C_P = M_P + M_(OD) + C_(IF)
C_T = 100 + 4Q; I_T = 20Q
C_T = 2000 + 5Q
C_T = 500 + 20x; I_T = 45x
C_T = 5000 + 10q; I_T = 15q
C_T = a + bQ + cQ^2
C_T = aQ² + bQ + c
C_T = C_(Me)Q
C_T = C_F + C_(Vu)·x
C_T = C_F + C_(Vu)Q
C_T = C_F + C_(Vu)Q; I = PQ; Q = C_F/(P - C_(Vu))
C_T = C_F + C_V
C_T = C_F + C_V; C_(Me) = C_T/Q; C_(VMe) = C_V/Q
C_T = C_F + c_vq
C_T = C_F + C_Vq; I_T = pq; B = I_T - C_T
C_T = C_F + cq
C_T = CD + DS/Q + QH/2
C_T = M_(OD) + M_P + G_G
C_T = PD + kD/Q + gQ/2
C_T = wL + rK
C_T=2Q^2+4Q+50; C_(Mg)=4Q+4
C_T=C_F+C_VQ
C_U = C_T/Q
C_V = c_(vu)Q
C_V = C_(Vu)Q
C_V = c_vQ
C_V = E_i + C - E_f
C_V = E_I + C - E_F
C=C0e^(rt)
C=I/it
C=wL+rK; Q=KL
C1 + C2 = C; C1i1 + C2i2 = I
D = 100P_(IBn)/P_(IBr)
D = a − bp; O = c + dp
d = D/(Nn)
D = Ndt
D_A = C + I + G + X - M
D_A = C + I + G + X_n
D_A=C+I+G+X_N
D_c = C_ndn
D_c = Ndn
D_C = V_Nit
D_c=Ndt
D_P = G + T_R - T
D_P=G-T
D_r = Nin/(1 + in)
D_R = Nit/(1 + it)
D_R=V_Nit/(1+it)
D_S = N(V_C - P_E)/(A + N)
D_x=a-bp_x+cp_y; O_x=dp_x; D_x=O_x
D=Ndn
E = (P_C + P_(NC))/P_N
E = N - D_c
E = N - Ndt
E = N(1 - dn)
E = N(1 - dt)
E = N(1 - nd)
E = P/P_N
E_(BITDA) = B_(AII) + A
E_(BITDA)=E_(BIT)+D+A
E_(pd) = ΔQP/(ΔPQ)
E_(pd)=(ΔQ/Q)/(ΔP/P)
E_C+E_P=E_T
E_C=(P_(max)-P)Q/2
E_D = (ΔQ/Q)/(ΔP/P)
E_d = (ΔQ/ΔP)(P/Q)
E_f = E_i + C - V
E_F=E_i+C-E_f
E_p = (ΔQ/ΔP)·(P/Q)
E_R = R_f + β(R_M - R_f)
F = Se^(rT)
F_(NC) = C - P
F_M = A_C - P_C
F_M = P_N + P_(NC) - A_(NC)
F_R = F_P + P_F - A_F
F_V = P_V(1 + r)^n
G = A_T/P_T
G_(AF) = B_(AII)/B_(AI)
G_(AO) = M_C/B_(AII)
I = C0in
I = Cit
I = Crt
I = crt/100
i = I/(C0n)
i = I/Ct
I = pq
I_(Me) = I_T/Q
I_(Mg) = a − 2bQ
I_(Mg) = ΔI_T/ΔQ
I_(Mg)=C_(Mg)
I_(Mg1)=C_(Mg); I_(Mg2)=C_(Mg); Q=q1+q2
I_(PC)=G_t/G0·100
I_(VA) = 0,21B_I
I_(VA) = I_(VAr) - I_(VAs)
I_(VA)=tB_I
I_k = C_ki
I_k = iC_k
i_k = J_k/k
I_P=(p1q1+p2q2)/(p0q1+p0q2)
i_r = (i_n - π)/(1 + π)
I_s = C_si
I_S = tB_(AI)
I_T = 120Q - 2Q^2; I_(Mg) = 120 - 4Q
I_T = aQ - bQ^2
I_T = C_T
I_T = p·q
I_T = p1q1 + p2q2; C_T = c1q1 + c2q2 + C_F; B = I_T - C_T
I_T = pq
I_T = PQ; B_T = I_T - C_T; I_(Mg) = C_(Mg)
I_T=PQ
i=(1+i_m)^m-1
I=Cin
I=I0-bi
I=I0-br
I1 = C0i
J_k = ki_k
j_m = mi_m
J_m = mi_m
K_e = R_f + β(R_m - R_f)
K_e=R_f+β(R_M-R_f)
k_e=r_f+β(r_m−r_f)
k=1/(1-P_(MC))
L = (C_T - rK)/w
L = A_C/P_C
L = kY - hi
L = kY - hr
L = kY - hr; I = I0 - br
L = x1x2 + λ(m - p1x1 - p2x2); x2 - λp1 = 0; x1 - λp2 = 0
L = xy + λ(m - p_xx - p_yy)
M = B_M(1 + e)/(e + r)
M = Ce^(rt)
M = M0 + mY
M = mB_M
M = P_xX + P_yY
M_B = P_V - P_C
M_B = V - C_V
M_C = P − C_(Vu)
M_d = kY - hi
M_s/P = kY - hr
M/P = kY - hi
M/P = kY - hi; Y = α(A - bi)
M/P = kY - hr
MV = PY
MV=PQ
MV=PT
n = I/(C0i)
N_(OF) = E + C - P
n_A + n_N = 500; p_An_A + p_Nn_N = R
N1t1 + N2t2 = Nt
O_M = E + D
O_M = m_mB_M
p = a - b(q1 + q2); B1 = pq1 - cq1; B2 = pq2 - cq2
P = a - bQ
P = C_(Mg)
P = C_F/Q + C_(Vu)
P = I_T/Q
P = MV/Y
P = P_(ER)B_(PA)
P_(ER) = P/B_(PA)
P_(GF) = V_P/V_F
P_(IB) = C + I + G + X - M
P_(IB) = C + I + G + X_N
P_(IBpc) = P_(IB)/N
P_(IBpm) = P_(IBcf) + T_i - S_(ub)
P_(IBpm) = P_(IBcf) + T_i - S_b
P_(IBpm) = P_(IBcf) + T_I − S_b
P_(IN) = P_(IB) - D
P_(Ma) = M_P/m_a
P_(MC) + P_(MS) = 1
P_(MC) = 365·S_C/V_C
P_(MC)=ΔC/ΔY
P_(Me) = P_T/L
P_(Me) = Q/L
P_(MeL) = P_T/L
P_(MeL) = Q/L
P_(Mg) = C_(Mg)
P_(Mg) = ΔP_T/ΔL
P_(MgC) + P_(MgS) = 1
P_(MgL) = 20 - 2L
P_(MgL) = w/P
P_(MgL) = ΔQ/ΔL
P_(MgL)/w = P_(MgK)/r
P_(MgL)/w = P_(MgK)/r; wL + rK = C_T
P_(ML)/P_(MK)=w/r
P_(MM) = P_(MMa) + P_(MMf) + P_(MMv) + P_(MMc)
P_(MM)=P_(Ma)+P_(Mf)+P_(Mv)+P_(Mc)
P_(MMa) = A/n_a
P_(MMe) = P_(Ma) + P_(Mf) + P_(Mv) + P_(Mc)
P_(MP) = (Q1P1 + Q2P2)/(Q1 + Q2)
P_(NB) = P_(IB) + R_(fn) - R_(fe)
P_(NB) = P_(IB) + R_(RN) - R_(RE)
P_(NB)=P_(IB)+R_(FN)
P_(NN) = P_(NB) - D
P_(ob) = P_a + P_i
P_(VP) = C_T + I_(VA)
P_(VP) = C_u + mC_u
P_(VP) = P + I_(VA)
P_(VP) = P_B + I_(VA)
P_(VP) = P_V + I_(VA)
P_A = O + D
P_A = P_O + P_D
P_B = D0/F
P_d = P_s + t; Q_d = a - bP_d; Q_s = c + dP_s
P_F = Q/(Lh)
P_F=P_I(1+I_V)
P_G = (P_AQ_A + P_BQ_B)/(P_LL + P_KK)
P_L = Q/N_t
P_M = C_F/(P - C_(VMe))
P_M = C_F/(P - C_(Vu))
P_N + P_C = 80000; P_N = 3P_C
P_P = P_mT_e + S_S
P_P = S_S + D_mP_e
P_P = S_S + dP_E
P_P = S_S + DP_E
P_P = S_S + dt
P_P = S_S + P_ED_m
P_R = A/(P_V - C_V)
P_R = A/Q
P_R = D0/F_C
P_T = AL² − bL³
P_t = Q/(Nh)
P_T=P_(Me)L
P_V = C_U + M
P_V = P_C + B
P_x·X + P_y·Y = R
p_xx + p_yy = m
p_xx + p_yy = M
P_xx + P_yy = M
p_xx_A + p_yy_A = p_xw_(xA) + p_yw_(yA)
P0=D1/(k_e-g)
p1x1 + p2x2 = m
p1x1 + p2x2 = m; U = x1x2
pq = C_F + c_vq
pQ = C_F + c_vQ
PQ=C_F+C_(Vu)Q
px - cx - F = 0
px - cx = C_F
Q = √(2DC_p/C_a)
Q = √(2KD/g)
Q = AK^aL^b; C = wL + rK
Q = AK^α L^β
Q = AK^αL^β
Q = aKL
Q = C_F/(P - C_(VMe))
Q = KL
Q = sqrt(2Dk/(g + Pi))
Q = sqrt(2DS/H)
Q_(d1) = 10 - 2P1 + P2; Q_(s1) = -2 + 3P1; Q_(d2) = 15 + P1 - P2; Q_(s2) = -1 + 2P2
Q_(dx) = 100 - 2P_x + P_y; Q_(sx) = -20 + 3P_x; Q_(dx) = Q_(sx)
q_A = a - bp_A + cp_B; q_B = a - bp_B + cp_A
q_d = 100 - 2p; q_s = -20 + 4p; q_d = q_s
Q_d = 600 - 5P; Q_s = 3P - 40
Q_d = a - bP; Q_o = c + dP
Q_d = a - bP; Q_s = -c + dP; P_e = (a + c)/(b + d)
Q_d = a - bP; Q_s = c + dP
Q_D = Q_O
Q_D = Q_S
Q_d=100-2P; Q_o=20+3P
Q_d=a-bP
Q_d=Q_o
Q_m = C_F/(P - C_v)
Q_o = c + dP
Q_s = c + dP
Q=√(2KD/(gP))
Q=sqrt(2KD/G)
Q0 = C_F/(p - c_v)
q1 = (a - c - bq2)/2b; q2 = (a - c - bq1)/2b
r = 100I/(Ct)
R = I_T - G_T
R = p_xx + p_yy
R = P_xX + P_yY
R_(MS) = p_x/p_y
R_(MS) = P_x/P_y
R_(MS) = p_x/p_y; R_(MS) = y/x
R_(MS) = U_(Mx)/U_(My)
R_(ND) = R_N - T_D + T_R
R_(OA)=(B_(AII)/V)(V/A_T)
R_(OA)=B_(AII)/A_T
R_(OE) = B_N/F_P
R_(OE) = B_N/P_N
R_(OE) = R_(OA) + (R_(OA) − i)D/P_N
R_(OI) = (I - C)/C
R_(OI) = B_N/I
R_C=V/C_l
R_D = D/P_C
R_E = B_(AII)/A
R_E = B_(AII)/A_T
R_E = B_(AIT)/A
R_E = P_T/P_N
R_F = B_N/F_P
R_F = B_N/P_N
R_F = R_E + L(R_E - i)
R_i = R_f + β(R_m - R_f)
R_L = A_C/P_C
R_N = P_(NN) - I_i
R_P = w_AR_A + w_BR_B
R_p = w_AR_A + w_BR_B; w_A + w_B = 1
R_S = A_T/P_T
R_T = (D + R)/P_C
R_T = D_(isp)/P_C
R=P_xx+P_yy
S = -C0 + (1 - c)Y_d
S = I + (G − T) + X_N
S_D = D − H
S_F = S_I + E - S
S_f=S_i+D-H
S_P = T - G; S_E = X - M
S_P=tY-G-T_R
S_S = (P_(ME) - P_E)D_m
sAk^a = (n + δ)k
sY = (n + δ)K
t = (C1t1 + C2t2)/(C1 + C2)
T = (R + D)/P_C
t = 100I/(Cr)
T = B_I + I_(VA)
T = B_I + tB_I
T = T0 + tY
T = tY
T_(AE) = (1 + i_k)^k - 1
T_(AE) = (1 + i_m)^m - 1
T_(AE) = (1 + i/n)^n - 1
T_(AE) = (1 + r/n)^n - 1
T_(AE) = (1 + T_(IN)/12)^12 - 1
T_(AE) = (1 + T_(IN)/n)^n - 1
T_(AE)=(1+i/m)^m-1
T_(IN) = 12i_m
T_(IN) = 12i12
T_(otal) = B_(ase) + I_(VA)
T_A = P_A/P_(ET)
T_D = D/P_A
T_I = (I_(PC1) - I_(PC0))/I_(PC0)
T_P = 100D/P_A
T_P = 100P_D/P_A
T_P = 100P/P_A
U = x^ay^b
U = x^ay^b; x = am/((a + b)p_x); y = bm/((a + b)p_y)
U = xy
U = XY
U = xy; p_xx + p_yy = m; y/x = p_x/p_y
U_(Mg) = ΔU/ΔQ
U_(Mgx)/p_x=U_(Mgy)/p_y
U_(Mgx)/P_x=U_(Mgy)/P_y
U_(MgX)/P_X=U_(MgY)/P_Y
U_(Mx) = 2xy
U_(Mx)/P_x = U_(My)/P_y
U_(Mx)/p_x = U_(My)/p_y; p_xx + p_yy = R
V = PY/M
V_(AN) = -5000 + 3000/(1 + k) + 4000/(1 + k)^2
V_(AN) = -A + F_(C1)/(1 + k) + F_(C2)/(1 + k)^2
V_(AN) = -A + F1/(1 + k) + F2/(1 + k)^2
V_(AN) = -A + Q1/(1 + i) + Q2/(1 + i)^2 + Q3/(1 + i)^3
V_(AN) = -D + F1/(1 + k) + F2/(1 + k)^2
V_(AN) = -D0 + F_(C1)/(1 + i) + F_(C2)/(1 + i)^2
V_(AN) = -D0 + F_(NC1)/(1 + k) + F_(NC2)/(1 + k)^2
V_(AN) = -D0 + F1/(1 + i) + F2/(1 + i)^2
V_(AN) = -D0 + Q1/(1 + i) + Q2/(1 + i)^2
V_(AN) = -I0 + F_(C1)/(1 + k) + F_(C2)/(1 + k)^2
V_(AN) = -I0 + F1/(1 + k) + F2/(1 + k)^2
V_(AN)=-A+Q1/(1+k)+Q2/(1+k)^2
V_(AN)=-I0+F_C/(1+r)
V_(EP) = sqrt(2EQ/G)
V_(NC) = P_A - A_A
V_(NC) = V_A - A_A
V_a = a(1 - (1 + i)^(-n))/i
V_A = a(1 - (1 + i)^(-n))/i
V_A = na + V_R
V_C = P_A - A_A
V_f = a((1 + i)^n - 1)/i
V_F = a((1 + i)^n - 1)/i
V_F = R((1 + i)^n - 1)/i
V_F = V_A + V_Ain
V_F = V_A(1 + i)^n
V_N = V_E + D
V_P = V_F/(1 + i)^n
w = PP_(MgL)
W_(ACC) = K_eE/(E + D) + K_d(1 - t)D/(E + D)
W_(ACC) = K_eE/V + K_dD/V
W_(ACC)=k_eE/(E+D)+k_d(1-t)D/(E+D)
wL + rK = 1000
x = m/(2p_x); y = m/(2p_y)
x = m/2p_x
x_A + x_B = w_x; y_A + y_B = w_y; y_A/x_A = y_B/x_B
X_N = X - mY
x1 = a11x1 + a12x2 + d1; x2 = a21x1 + a22x2 + d2
Y - cY = C0 + I + G
Y - cY = C0 + I + G - cT
y = (m - p_xx)/p_y
y = (M - P_xx)/P_y
Y = C + I + G + X - M; M = mY
Y = C + I + G; C = C0 + cY_d; Y_d = Y - T
Y = C0 + cY - cT + I0 - br + G
Y_d = (1 - t)Y
Y_d = Y - T
Y_d = Y - T + T_R
Y_d = Y - tY + T_R
Y_d = Y - tY + T_R; C = C0 + cY_d
Y_d=Y-T+T_r
Y_D=Y-tY+T_R
Y=(C0+I+G-cT)/(1-c)
Y=AK^aL^b
Y=AK^αL^(1−α)
Y=C+I+G; C=C0+c(Y-T); I=I0-bi
Y=C+I+G+X_N
y=λp_x; x=λp_y; p_xx+p_yy=m
z = ax + by
ΔY = kΔG
π = pq - wL - rK
π = π_e - b(u - u_n)
σ_P^2 = w_A^2σ_A^2 + w_B^2σ_B^2 + 2w_Aw_Bσ_(AB)

C = C_F + C_Vx
C_T = C_F + C_Vx
# Geometría y estadística
(x - x0)/v_x = (y - y0)/v_y
24 = bh/2
2A = Bh + bh
2xy + x^2 = 108; V = x^2y
2πr = 30
4RA = abc
A = 1/2 ab sen C
A = 1/2bc sen α
A = 2πRh
A = ba
A = bh
A = la
A = la_pn/2
A = nla_p/2
A = pa_p/2
A = Pa_p/2
A = PA_p/2
A = pr
a = y_m - bx_m
A = πR^2 - πr^2
A = πr^2n/360
A = πr²
A_(cir) = πr²
A_(lat) = 2πrh
A_(sector) = αr²/2
A_(sector) = πr²n/360
A_B + B_C = A_C
A_B = 12
A_B = O_B - O_A
A_B·C_D = E_F²
A_B/A_C=D_B/D_C
A_B/A_D = A_C/A_E
A_B/A_D = B_C/D_E
A_B/D_E = A_C/D_F
A_B/D_E = B_C/E_F
A_B^2 = B_CB_H
A_B=2·B_C
A_BC_D + B_CA_D = A_CB_D
A_C^2 = A_B^2 + B_C^2 - 2A_BB_C cos B
A_C=B_D
A_H^2 = B_H·H_C
A_H^2 = B_HH_C
A_L = 2πrh
A_L = nba_p/2
A_L = P_Ba
A_L = P_ba_p/2
A_l = P_bh
A_L = P_bh
A_L = P_Bh
A_L = π(R + r)g
A_L = πg(R + r)
A_L = πrg
A_L=P_Ba_p/2
A_M + M_B = A_B
a_p = 2A/P
a_p^2 = r^2 - (l/2)^2
A_s = l^2 - πr^2
A_s = πr^2n/360
A_s = πr^2α/360
A_s=3(m-M_e)/s
A_T = 2(ab + ac + bc)
A_T = 2πr(h + r)
A_T = A_L + 2A_b
A_T = A_L + 2A_B
A_T = A_L + 2A_B; A_L = P_Bh; V = A_Bh
A_t = A_l + A_b
A_T = πr^2 + πrg
A_T=2πrh+2πr^2
A_T=πr(g+r)
A_x = A cos α; A_y = A sen α
a_xb_x + a_yb_y + a_zb_z = 0
A_xB_x + A_yB_y = AB cos θ
a^2=b^2+c^2-2bc cos(α)
A=bh_b/2
A=Dd/2
A=Pa/2
A=πab
A1x + B1y + C1 = 0; A2x + B2y + C2 = 0
a² = b² + c² - 2bc cos A
aa1 + bb1 + cc1 = 0
ah_a = bh_b
Ax + By + Cz + D = 0; A1x + B1y + C1z + D1 = 0
Ax^2 + Cy^2 + Dx + Ey + F = 0
ax²+2bxy+cy²+2dx+2ey+f=0
b = rS_y/S_x
b = S_(xy)/S_x²
b = σ_(xy)/σ_x^2
B_C = 8
b^2 = am
b^2 = am; c^2 = an
bc = ah
c = V/(ab)
C = πD
C_(nk) = n!/(k!(n - k)!)
C_(nk) = V_(nk)/P_k
C_V = 100σ/x_m
C_V = s/x_m
C_V = S/x_m
C_V = s/x̄·100
C_V = σ/x̄
C_V = σ/μ
C_x = 50σ_x
c^2 = a^2 + b^2 - 2ab cos C
c^2 = an
d = |Ap1 + Bp2 + C| / sqrt(A² + B²)
d = |ax_P + by_P + c| / sqrt(a^2 + b^2)
d = sqrt((x_B - x_A)^2 + (y_B - y_A)^2)
d_(AB) = √((x_B - x_A)^2 + (y_B - y_A)^2)
D=-Ax0-By0-Cz0
E = z_c sqrt(pq/n)
E = Z_ασ/ sqrt(n)
E(aX + b) = aE(X) + b
E=zσ/√n
F_i = f1 + f2 + f3
f_i = h_iN
f_i = Nh_i
f_i=n_i/N
f_r = f_a/N
f_r = f_i/N
g = A_L/(πr)
h = bc/a
h = V/A_b
h_c = ab/c
h_i = f_i/N
h²=mn
I_(QR) = Q3 − Q1
I_C = x̄ + zs/√n
L = πd
L = πrn/180
L = πrα/180
L_a = πrα/180
L_c = 2πr
L=2πr
m = (x1f1 + x2f2 + x3f3)/N
m = Σ x_if_i/N
m = σ_(xy)/σ_x^2
m_(AB) = (y_B − y_A)/(x_B − x_A)
M_A = M_B
m_a² = (2b² + 2c² - a²)/4
M_e = L_i + (N/2 - F_a)a_i/f_i
M_e = L_i + a_i(N/2 - F_i)/f_i
M_e = L_i + a(N/2 - F_a)/f_i
M_e = L_i + a(N/2 - F)/f_i
M_e=L_i+a(N/2-F_i)/f_i
M_o = 3M_e - 2x_m
M_o = L_i + ad1/(d1 + d2)
M_o = L_i + d1a/(d1 + d2)
M_o = L_i + D1a/(D1 + D2)
m_r·m_s = -1
m=(x1p1+x2p2+x3p3)/(p1+p2+p3)
m1m2 = -1
n = (z_cσ/E)^2
n = k^2pqN/(e^2(N - 1) + k^2pq)
N = n_A + n_B
n = NZ^2pq/(e^2(N - 1) + Z^2pq)
n = Nz²pq/(e²(N − 1) + z²pq)
n = Z^2pq/e^2
n = z²pq/e²
n=z^2pq/E^2
np = 12; npq = 3
O_A/O_C = A_B/C_D
O_A/O_C = O_B/O_D = A_B/C_D
O_P=O_A+t·A_B
p = c_f/c_p
P = C_F/C_P
P_A + P_B = 1
P_A·P_B = P_C·P_D
P_AP_B=P_CP_D
P_b = A_L/h
p_i = 100h_i
P_n = n!
P_T^2 = P_AP_B
P=A_B+B_C+C_A
r = A_L/(2πh)
r = s_(xy)/(s_xs_y)
r = S_(xy)/(S_xS_y)
r = sqrt(V/πh)
R = V_(max) - V_(min)
R = x_(max) - x_(min)
R_(IC) = Q3 - Q1
R_I = Q3 - Q1
R_x = A_x + B_x; R_y = A_y + B_y; R = sqrt(R_x^2 + R_y^2)
r^2 = b_(xy)b_(yx)
r^2 = b_(yx)b_(xy)
r=S_(xy)/(S_x·S_y)
r=σ_(xy)/(σ_xσ_y)
S = 1/2ab sen C
S = 2(ab + ac + bc)
S = ab
S = abc/4R
S = bc sen A/2
S = bh
S = d1d2/2
S = pr
S = rp
S_(CT) = S_(CE) + S_(CR)
S_(xy) = rS_xS_y
S_(xy) = Σ x_iy_i/N - m_xm_y
S_A+S_B=S_T
S_L = P_bh
tg α = (m2 - m1)/(1 + m1m2)
u_xv_x + u_yv_y = 0
u·v=u_xv_x+u_yv_y
uv = u_xv_x + u_yv_y + u_zv_z
uv=u1v1+u2v2
V = 4/3 πr³
V = A_(base)h
V = A_bh
V = A_Bh
V = A_BH
V = abh
V = Bh
V = h(A_B + A_b + sqrt(A_BA_b))/3
V = h(B + b + sqrt(Bb))/3
V = lah
V = S_bh
V = πh(R^2 + r^2 + Rr)/3
V = πh^2(3R - h)/3
V_(ar) = σ^2
V_(nk) = n!/(n - k)!
V_(nk) = n(n - 1)(n - 2)
V_R = m^n
V_R = n^k
V_T = V_C + V_E
V_T = πr^2h + 2/3πr^3
v_x/u_x = v_y/u_y
V=abc
V=πr^2h
w_x = u_yv_z - u_zv_y; w_y = u_zv_x - u_xv_z; w_z = u_xv_y - u_yv_x
x̄ = (n_Ax_A + n_Bx_B)/(n_A + n_B)
x = a1 + λv1; y = a2 + λv2; z = a3 + λv3
x = x0 + at; y = y0 + bt; z = z0 + ct
x = x0 + λu1 + μv1; y = y0 + λu2 + μv2; z = z0 + λu3 + μv3
x = x0 + λv1; y = y0 + λv2
x_G = (x_A + x_B + x_C)/3
x_G = (x_A + x_B + x_C)/3; y_G = (y_A + y_B + y_C)/3
x_m = (x1 + x2)/2
x_m = (x1f1 + x2f2 + x3f3)/N
x_m = (x1f1 + x2f2)/N
x_m = (x1n1 + x2n2 + x3n3)/N
x_m = (x1p1 + x2p2)/(p1 + p2)
x_M=(x_A+x_B)/2
x_M=(x_A+x_B)/2; y_M=(y_A+y_B)/2
x=x0+tv_x; y=y0+tv_y
x=μ+zσ
x² + y² + mx + ny + p = 0
xy = a^2/2
y - m_y = r(s_y/s_x)(x - m_x)
y - ȳ = (σ_(xy)/σ_x^2)(x - x̄)
y - y_m = σ_(xy)/σ_x^2(x - x_m)
y = -A/Bx - C/B
y = a + bx; a = y_m - bx_m
y = a sen (bx) + d
y=a+bx
μ = np
μ = np; σ = sqrt(np(1 - p))
μ = np; σ = sqrt(npq)
πr^2h = 500
σ = C_Vμ
σ = E sqrt(n)/z_c
σ_(xy) = rσ_xσ_y
σ_(xy)=(x1y1+x2y2+x3y3)/N−x̄ȳ
σ_x = σ_(xy)/(rσ_y)
σ^2 = Σ x_i^2f_i/N - μ^2
σ^2=np(1-p)
σ^2=npq

# Álgebra y cálculo
dx = 10
iz = 3
jz = 4
iz = w
iw = z
a_n+1 = 2a_n
a1 = 5; a_n = 50; n = 10
az = 3 + i
az = b
(2xh + h^2)/h = 2x + h
(a + b + c)² = a² + b² + c² + 2ab + 2ac + 2bc
(a + b)(c + d) = ac + ad + bc + bd
(A + B)^2 = A^2 + AB + BA + B^2
(a + bi)(a - bi) = a^2 + b^2
(a^m)^n = a^(mn)
(a+bi)(c+di)=(ac-bd)+(ad+bc)i
(a+bi)²=a²−b²+2abi
(ab)^n = a^n·b^n
(ab)^n = a^nb^n
(AB)^t = B^t A^t
(AB)^t=B^tA^t
(AB)⁻¹=B⁻¹A⁻¹
(ab)²=a²b²
(abc)^2=a^2b^2c^2
(ax + b)(cx + d) = acx² + (ad + bc)x + bd
(ax + b)/(cx + d) = k
(ax + b)^2 = a^2x^2 + 2abx + b^2
(ax + by)^2 = a^2x^2 + 2abxy + b^2y^2
(m + n)(p - q) = mp - mq + np - nq
(Mx + N)/(x^2 + 1) + A/(x - 1)
(x + a)(x + b) = x^2 + ax + bx + ab
(x + yi)(1 - i) = 2 + 4i
(x² + y²)d_x - 2xy d_y = 0
|A| = a11a22 - a12a21
|A| = a11a22a33 + a12a23a31 + a13a21a32 - a13a22a31 - a12a21a33 - a11a23a32
|A| = ad - bc
|A| = aei + bfg + cdh - ceg - bdi - afh
|kA| = k^n|A|
1/x + 1/y + 1/z = (yz + xz + xy)/(xyz)
2ab/(a + b) = h
2abx + 4aby = 2ab(x + 2y)
2ax + 3b = 5ab
2k + 3m - km = 5
2x = λy; 2y = λx
2x+1=Ax^2+A+Mx^2-Mx+Nx-N
2x+ay-z=0;x-y+az=0;ax+3y=0
2xy - 3y = 5
2xy = 2λx; x^2 = 2λy; x^2 + y^2 = 3
3x+5=Ax+2A+Bx-B
5a^2bc-10ab^2c=5abc(a-2b)
a + bi = (x + yi)²
A = 2ab + 2ac + 2bc
A = 2xy + πx^2/2; 2x + 2y + πx = P
A = 2xy; x^2 + y^2 = R^2
A = 2πrh + 2πr^2
a = bq + r
A = PDP⁻¹
A = QR
A = xy; 2x + y = L; A = x(L - 2x)
A = xy; x + y = 20
A = πrg + πr^2
a_(ij) = a_(ji)
A_(ij)=(-1)^(i+j)M_(ij)
a_n = 3n - 1
a_n = 3n + 2; S_n = 345
a_n = a_kr^(n - k)
a_n = a_m + (n - m)d
a_n = a1r^(n - 1)
a_n = An^2 + Bn + C
a_n = Ar1^n + Br2^n
a_n-b_n=1/n
a_n=a_k+(n-k)d
a_n=a1·r^(n−1)
a_n=a1+(n-1)d
a_n=a1+(n-1)d; S_n=n(a1+a_n)/2
a_n=a1+nd-d
a_n=pa_m+q
a_p + a_q = a1 + a_n
A_xB_x + A_yB_y + A_zB_z = 0
a(bc) = (ab)c
a/(bx) + c = d
a/b + c/d = (ad + bc)/(bd)
a/b=c/d; ad=bc
a^(xy) = b
A^2 - kA + mI = 0
a^2 + h^2 + 2ah = (a + h)^2
A^2 = aA + bI
a^2bx - ab^2x = ab
a^ma^n = a^(m + n)
A^n = PD^nP^(-1)
a^na^m = a^(n + m)
A^tAx = A^tb
A^tXA = B
A=LU; LUx=b
A=USV^t
A=xy; 2x+2y=P
a1 + a_n = 2a_m
a11a22 - a12a21 = 0
a11x+a12y=b1; a21x+a22y=b2
a11x1 + a12x2 + a13x3 = b1; a21x1 + a22x2 + a23x3 = b2; a31x1 + a32x2 + a33x3 = b3
a1r = 6; a1r^3 = 54
a1x + b1y = c1; a2x + b2y = c2
a2 = a1r; a3 = a1r^2; a1 + a2 + a3 = 26
a²x²−b²=(ax+b)(ax−b)
AA^t = I
ab - ac + bd - cd = (b - c)(a + d)
AB - BA = C
ab + ac = a(b + c)
ab + bc = 0
ab + c = d
AB + CX = D
ab = ba
ab = cd
AB = I
ab/(a + b) = c
ab=0
AB=BA
abc + abd = ab(c + d)
abc = 1
ABC=I
abcd = 0
abcx = d
abx - cd = 0
abx + acy = ad
abx = c
ABX = CX + D
abx(a - b) = ab
abx^2-(a^2+b^2)x+ab=0
abx^2+(a^2+b^2)x+ab=(ax+b)(bx+a)
ABX=C
abx² - (a + b)x + 1 = 0
acx + bc = ab
acx^2 + (ad + bc)x + bd = 0
ad = bc
ae^(ax) - 1 = 0
ae^(kt) = b
aei + bfg + cdh - ceg - bdi - afh = 0
aex - bdx = ce - bf
ai + bj = c
am - bm + an - bn = (a - b)(m + n)
an=bm
ar^2 + br + c = 0
at^2 + bt + c = 0
au+bv+cw=0
Av=λv
ax - bx = c
AX - BX = C; (A - B)X = C
ax - by = 0
ax - by = c; dx + ey = f
ax + ab = b^2 - bx
ax + ay = a(x + y)
AX + B = C
ax + bc = bx + ac
AX + BX = C
Ax + By + C = 0; Dx + Ey + F = 0
ax + by + c = 0; y = mx
ax + by + cz = d
ax + by + cz = d; ex + fy + gz = h; ix + jy + kz = l
ax + by + cz = d; ex + fy + gz = h; jx + ky + lz = m
ax + by = 0; bx - ay = 1
ax + by = a² + b²; bx + ay = 2ab
Ax + By = C
ax + by = c; ax - by = d
ax + by = c; x = (c - by)/a
ax + by = e; cx + dy = f
ax + by = m; cx + dy = n
ax + by = λx; cx + dy = λy
AX + X = B; (A + I)X = B
ax + y + z = 1
ax + y = 1; x + ay = 2
ax = b
Ax = b
AX = B; X = A^(-1)B
Ax = Bx + C
Ax = λx
AX = λX
ax − a = bx + b
AX-2X=B
ax-bx+cx=x(a-b+c)
ax/b = c
ax/b = c/d
ax^2 + bx = 0
ax^2 + c = 0
ax^2+bx+c=a(x-x1)(x-x2)
ax+ay+bx+by=(a+b)(x+y)
ax+b=cx+d
Ax+By+Cz+D=0
ax+by=0; cx+dy=0
ax+by=c
ax+y+z=1;x+ay+z=a;x+y+az=a²
ax=a²-1
AX=B
AX=XA
Ax0 + By0 + C = 0
ax1x2 = c
Ax² + Bxy + Cy² + Dx + Ey + F = 0
ax³+bx²+cx+d=0
AXA^(-1) = B
AXB + C = D
AXB = C
AXB = C; X = A^(-1)CB^(-1)
axy + b = 0
axy + bxy = cxy
B = CAC^(-1)
b_n = a_n + nd
b_n = b1q^(n - 1)
B^2 - 4AC = 0
b^2 = ac
BAX - X = C
bf + af = ab
bT+cT=abc
bx - ay = ab
bx - c = a
Bx-Ay+K=0
bx-bx0=ay-ay0
bx+ax=ab
c_n = a_nb_n
c11 = a11b11 + a12b21
cx + dy = e
cxy + dy = ax + b
d = (Ax0 + By0 + C)/√(A^2 + B^2)
d = (Ax0 + By0 + Cz0 + D)/sqrt(A^2 + B^2 + C^2)
D = a11a22 - a12a21
D = ad - bc
D = ae - bd; D_x = ce - bf; D_y = af - cd; x = D_x/D; y = D_y/D
D = aei + bfg + cdh - ceg - afh - bdi
D = b^2 - 4ac
D = dc + r
D = dc + R
d = N/(ab - c)
d_N/d_t=kN
d_T/d_t = −k(T − T_a)
d_y/d_x = ky
d_y/d_x = xy
d_y/y = k d_x
E = FGH/J
e^(ix) = cos x + i sen x
e^(kt) = 2
e^x + xe^x = 0
F = xyz + λ(x + y + z - S)
f_x = λg_x; f_y = λg_y; g = 0
f(x,y) = (ax + by, cx + dy)
f(x,y) = ax^2 + bxy + cy^2
f(x,y)=x²+xy+y²
f(x) = (ax + b)/(cx + d)
f(x) = (ax + b)/(x - c)
f(x) = (ax + b)e^x
f(x) = a ln(x) + bx
f(x) = ae^(bx)
f(x) = ax^2 + bx + c
F(x) = ax^2/2 + bx + C
f(x) = ax^3 + bx
f(x) = ax^3 + bx^2 + cx + d; 3ax^2 + 2bx + c = 0
F(x) = ax^3/3 + bx^2/2 + cx + k
f(x) = ax³ + bx² + cx + d
f(x) = axe^(-x)
f(x) = kx(a - x)
f(x) = xe^(ax) + b
f(x) = xe^(kx)
f(x) = xe^x
f(x)=ax+b
f(x)=axe^(-bx)
f(x)=mx+n
f(x)=x^2e^(ax)
f(x+h)-f(x)=2axh+ah^2+bh
gx + hy = j; lx - my = n
H = f_(xx)f_(yy) - f_(xy)^2
H = f_(xx)f_(yy) - f_(xy)f_(yx)
H = jkl + m
hk - hl + jk - jl = (h + j)(k - l)
HK = KH
JE=FGH
KLM = NOP
kx + 2y - kz = 0
kx + y = 1; x + ky = 1
kx + y = 1; x + ky = k
kx^2 - 2kx + 1 = 0
kx² = mx
kx² − 4x + 1 = 0
L = xy + λ(ax + by - c); y + λa = 0; x + λb = 0; ax + by = c
L d_I/d_t + RI = V
L(x,y,λ) = f(x,y) - λg(x,y)
L=xy+λ(ax+by-c)
L=xy+λ(x+y-10)
log(xyz)=log(x)+log(y)+log(z)
Ly = b; Ux = y
m = (y_B - y_A)/(x_B - x_A)
M = PJP^(-1)
m_rm_s=-1
m^2x=mx+1
mn = 0
MN = I
MN = PQ; M = PQ/N
mn+m=12
mnx - n = m
mnx + mp = nq
mr^2 + br + k = 0
mx - my + z = 2m
mx - n = nx + m
mx - nx = ma - nb
mx - nx = p
mx + n = 0
mx + nx - my - ny = (m + n)(x - y)
mx + y - z = 0; x + my + z = 1
mx + y = 1
mx-mn=nx-mn
mx^2 - 2mx + 1 = 0
mx+y=2; x+my=m+1
MXN = P + Q
N = abd - cd
N = N0e^(-λt); ln N = ln N0 - λt
N = N0e^(kt)
n=ab
n=y0-mx0
nx - 3 = 2n
nx^2 - mnx + m = 0
P + Prt = A
p = ac/(ac + bd)
P = K/(1 + Ae^(-rt))
P = pq + qp
P = pr + qs
P_n = sqrt((a1a_n)^n)
P^(-1)AP = D
P^2 = (a1a_n)^n
p+q=1; pq=0.21
PA = LU
pq + pr + sq + sr = (p + s)(q + r)
pq = r
pqx = r
px + q = 0
px + qy = r; qx - py = s
px^2 + qx + r = 0
q = a11x1^2 + 2a12x1x2 + a22x2^2
q = ax^2 + 2bxy + cy^2
Q = λ1u^2 + λ2v^2
Q(x,y,z) = ax^2 + by^2 + cz^2 + 2dxy + 2exz + 2fyz
Q(x,y) = ax^2 + 2bxy + cy^2
q(x,y) = ax² + bxy + cy²
qrst = uvw
qx² + rx + s = 0
r:y=ax−3;s:y=bx+2
RS + TU = W
rS_n - S_n = a_nr - a1
rsx = t
Rx=Q^tb
S = (W - TU)/R
S = 2ab + 4ah
S = 2πr^2 + 2πrh; V = πr^2h
S_n = (a_nr - a1)/(r - 1)
S_n = a1(r^n - 1)/(r - 1)
S_n = na1 + n(n - 1)d/2
S_n=(a1+a_n)n/2
S=2x^2+4xh
T = abc/(b + c)
t = ax + by
t_(vm) = (f(b) - f(a))/(b - a)
T_(VM) = (f(b) - f(a))/(b - a)
t_r(AB)=t_r(BA)
T(au+bv)=aT(u)+bT(v)
tx + y = t
u = ab + c
u_n=u1+(n-1)r
u1v1 + u2v2 + u3v3 = 0
u1v1 + u2v2 = 0
uv = 1; u + v = 3
uv = u_xv_x + u_yv_y
uv = u1v1 + u2v2 + u3v3
V = lwh
V = x^2h; x^2 + 4xh = S
V = xyz; xy + 2xz + 2yz = 12
V = πr²h/3; r/h = R/H
v_xw_y - v_yw_x = 0
vt=d
w = au + bv
w = V/(lh)
w = αu + βv
x - my + z = 0; mx + y - mz = 2
x + 2y = m; 3x + my = 6
x + 3 = A(x - 1)^2 + Bx(x - 1) + Cx
x + ay + z = 1; ax + y + z = a
x + ay + z = a
x + ky + z = 0; kx + y + kz = 0
x + my = m
x + y + mz = m^2
x + y + z = 1; x + ky + z = 1; kx + y + kz = k
x + y = a + b; ax − by = a² − b²
x + y = a; xy = b
x + y = s; xy = p
x + λy = 1; λx + y = λ
x = (b - dy)/(cy - a)
x = (ce - bf)/(ae - bd)
x = |A_x|/|A|; y = |A_y|/|A|
x = 1 + at; y = 2 + bt
x = 1 + mt; y = 2 - nt
x = 3 + as; y = 1 - bs; z = cs
x = a + ku; y = b + kv; z = c + kw
x = a + λu; y = b + λv
x = A_x + λv_x; y = A_y + λv_y
x = bc/(ad)
x = D_x/D
x = x0 + at
x = x0 + at; y = y0 + bt
x = x0 + tu1; y = y0 + tu2
x = x0 + tv1; y = y0 + tv2
x = x0 + λu1 + μv1; y = y0 + λu2 + μv2
x = Δx/D; y = Δy/D
x = λyz; y = λxz; x + y + z = 1
x_A = 4
x_V = -b/(2a); y_V = c - b^2/(4a)
x_v = -b/2a; y_v = ax_v^2 + bx_v + c
x_v = -b/2a; y_v = c - b^2/4a
x_v=-b/(2a)
x_v=-b/(2a);y_v=f(x_v)
x-ay=b
x(ax + b) = 0
x^2 - (m + n)x + mn = 0
x^2 - ax - 2a^2 = 0
x^2 - Sx + P = 0
x^2 + bx + c = 0
x^2 + pxy = q
x^2 + y^2 - 2ax - 2by + a^2 + b^2 - r^2 = 0
x^2 + y^2 - 2ax - 2by + c = 0
x^2 + y^2 + Ax + By + C = 0
x^3 - (a + b + c)x^2 + (ab + ac + bc)x - abc = 0
x^3 + mx^2 - 5x + n = (x - 1)(x - 2)(x - k)
x^3+px+q=0
x+y+z=6;xy+yz+zx=11;xyz=6
x+y=S; xy=P
x=(−b+√(b²−4ac))/(2a)
x=(dm-bn)/(ad-bc); y=(an-cm)/(ad-bc)
x=abc/de
x=abcd
x=D_x/D; y=D_y/D
x=p1+λv1; y=p2+λv2; z=p3+λv3
x=x0+as+dt; y=y0+bs+et
x1 + x2 = -b/a; x1x2 = c/a
x1 = (-b + sqrt(b^2 - 4ac))/(2a); x2 = (-b - sqrt(b^2 - 4ac))/(2a)
x1x2 = c/a
x1y2 - x2y1 = 0
x² - mx + 9 = 0
x² + kx + k = 0
x² + y² + Dx + Ey + F = 0
x² + y² = 2ax
x² − sx + p = 0
x²-(a+b)x+ab=0
x²=4py
XA = B
XA = B - C
XA+B=CX
XA=B; X=BA^(-1)
XAB = C
XB = A - 2X
xe^x = 0
xy + ax + by = 0
xy + x = 6
xy + yz + xz = 11
xy = 12
xy = k
xy+x+y=11
XY=Z-W
xyz + xy = xy(z + 1)
xyz=24
y - y_A = m(x - x_A)
y + λa = 0; x + λb = 0
y = (A + Bx)e^(rx)
y = (af - cd)/(ae - bd)
y = (C1 + C2x)e^(rx)
y = a cos(bx) + c
y = A sen(bx + c)
y = A sen(wx + c)
y = Ae^(kx) + Be^(-kx)
y = ax + b/x
y = ax ln x + bx
y = ax^2 - 2ahx + ah^2 + k
y = ax^2 + bx + c; 2ax + b = m
y = ax² + bx + c; y = mx + n
y = C1e^(r1x) + C2e^(r2x)
y = Ce^(-ax) + b/a
y = Ce^(kx) - a/k
y = D_y/D
y = e^(ax) sen(bx)
y = e^(ax)(A cos bx + B sen bx)
y = k/x; xy = k
y = ka^x
y = kx
y = y0 + bt
y d_y = x d_x
y_v = ax_v^2 + bx_v + c
y(cx+d)=ax+b
y^2=2px
y=A cos(kx)+B sen(kx)
y=ab^x
y=Ae^(ax)+Be^(bx)
y=Ae^(kx)
y=ax+b
y=ax²+bx+c
y=Ce^(kx)
y=mx+b
y=mx+n
yz = λ; xz = λ; xy = λ; x + y + z = 12
z - z0 = f_x(x - x0) + f_y(y - y0)
z = ax + by + c
z = x^2 + axy + y^2
z = xy
z=a+bi
zw = (ac - bd) + (ad + bc)i
zw = 1 + i
Δ = b² - 4ac
λ^2-(a+d)λ+ad-bc=0

az² + bz + c = 0
w = az + b
zi = w
# Ecuaciones diferenciales
dA/dt = c - rA/V
dA/dt = re - rA/V
m x'' = F_x
x'' + ω0²x = F cos ωt
dL/dt = k(L_m - L)
dC/dt = k(C_s - C)
EI y'' = -Px
ds/dt = -V_ms/(K_s + s)
1/C_A = kt + 1/C_(A0)
A dh/dt = -a sqrt(2gh)
C_(A0) dX_A/dt = kC_(A0)(1 - X_A)
C_A = C_(A0)e^(-kt)
C_A' = -k1C_A + k2C_B
EAu'' = -q
EI d^4y/dx^4 = w(x), y(0) = 0, y'(0) = 0
EI d²y/dx² = -Py
EI d⁴y/dx⁴ = w0
EI y'' + Py = 0
EI y'''' = w
EI_zv'' = -M_z
EIv'''' = -q
EIy' = wLx²/4 - wx³/6 + C1
EIy'' + Py = 0; y(0) = 0; y(L) = 0
EIy'' = -P(L - x)
EIy'' = M(x)
EIy'' = R_Ax - P(x - a)
EIy'' = R_Ax - qx²/2 - M_A
EIy'' = wLx/2 - wx²/2
EIy'''' + ky = q
EIy'''' = w
EIy^(4) = w(x)
GJφ'' = -t
I d²θ/dt² + κθ = 0
Iθ'' + mgd sen θ = 0
Iθ'' = -mgdθ
J dω/dt + bω = k_ti_a
Jθ'' + bθ' + kθ = τ(t)
Jω' + bω = Ki; Li' + Ri = V - Kω
L dI/dt + RI = V0 sen(wt)
L di/dt + Ri = E
L di/dt + Ri = E(t), i(0) = i0
L di_L/dt = E - Ri_L - v_C; C dv_C/dt = i_L
L1i1' + M i2' + R1i1 = E; L2i2' + M i1' + R2i2 = 0
LC d^2i_L/dt^2 + (L/R) di_L/dt + i_L = I_s
LC d²v_C/dt² + RC dv_C/dt + v_C = V_s
LCi'' + RCi' + i = 0
LCv_C'' + RCv_C' + v_C = E
LI' + RI = E
LI'' + RI' + I/C = E0w cos(wt)
LQ'' + RQ' + Q/C = 0
L_a di_a/dt + R_ai_a = V_a - k_eω
Li' + Ri = E
Li' + Ri = E0 sen(ωt); i(0) = 0
Li' + Ri = V; i(0) = 0
Li1' + R1i1 + R2(i1 - i2) = E
Li_L' = v_C; Cv_C' = -i_L - v_C/R
Lq'' + Rq' + q/C = E
Lq'' + Rq' + q/C = E(t), q(0) = q0, q'(0) = i0
Lθ'' + gθ = 0, θ(0) = θ0, θ'(0) = 0
N' = rN(1 - N/K) - hN
P = aP0/(bP0 + (a - bP0)e^(-at))
P' = kP(1 - P/P_(max))
RC dQ/dt + Q = CV
RC dV_c/dt = E - V_c
RC dv/dt + v = 0
RC dv_C/dt + v_C = E
RC dv_C/dt + v_C = V_s; v_C(0) = 0
RC dv_o/dt + v_o = v_i
RCq' + q = CE
RCv' + v = v_s
RCv_C' + v_C = E, v_C(0) = V0
RQ' + Q/C = V, Q(0) = 0
Rq' + q/C = E(t); q(0) = q0
S' = -bSI/N; I' = bSI/N - gI; R' = gI
T = T_a + (T0 - T_a)e^(-kt)
T' + kT = kT_a
T' = -k(T - T_a)
T' = -kT + kT_m; T(0) = T_i
T(t) = T_m + Ce^(kt)
T_A' = -k(T_A - T_B); T_B' = k(T_A - T_B)
T_m' = -k(T_m - T_a)
Ty'' + ρω²y = 0; y(0) = 0; y(L) = 0
V dC/dt = QC_e - QC - kVC
V dC_A/dt = Q(C_(A0) - C_A) - kVC_A
V dc/dt = qc_e - qc
V1c1' = Q(c_e - c1); V2c2' = Q(c1 - c2)
Vc' = Q(c_e - c); c(0) = 0
a d²y/dx² + b dy/dx + cy = 0
ax²y'' + bxy' + cy = 0
ay'' + by' + cy = 0
ay'' + by' + cy = f(x); y(0) = y0; y'(0) = y1
a²X'' + λX = 0; X(0) = 0; X(L) = 0
dA/dt = R_(in) - R_(out)
dA/dt = R_e - R_s
dA1/dt = -k_aA1; dA2/dt = k_aA1 - k_eA2
dC/dt = -k_eC, C(0) = D/V
dC/dt = k_La(C_s - C)
dC_A/dt = -k1C_A; dC_B/dt = k1C_A - k2C_B
dC_A/dt = -kC_A
dC_A/dt = -kC_A; C_A(0) = C_(A0)
dC_A/dt = -kC_AC_B
dC_C/dt = k2C_B; C_C(0) = 0
dI/dt = kI(N - I)
dN/dt = -λN; N(0) = N0
dN/dt = kN
dN/dt = rN(1 - N/K)
dN/dt = rN(1 - N/K) - qEN
dN/dt = rN(1 - N/K), N(0) = N0
dP/dt = (k_b - k_m)P
dP/dt = P(a - bP), P(0) = P0
dP/dt = aP - bP²
dP/dt = kP - h
dP/dt = kP - h; P(0) = P0
dP/dt = kP cos(t)
dP/dt = kP(M - P)
dQ/dt = rc_e - rQ/V
dS/dt = -V_(max)S/(K_m + S)
dS/dt = -βSI; dI/dt = βSI - γI
dT/dt = -k(T - T_(amb))
dT/dt = -k(T - T_a)
dT/dt = -k(T - T_a); T(0) = T0
dT/dt = -σεA(T^4 - T_a^4)/(mc)
dT/dt = k(T - T_m)
dT_i/dt = k1(T_e - T_i) + Q/C
dV/dt = Q_e - Q_s
dV_C/dt = (E - V_C)/(RC)
dX/dt = μ_(max)SX/(K_s + S)
dh/dt = -(A_h/A_w) sqrt(2gh); h(0) = H
dm/dt = -km; m(0) = m0
dn_A/dt = -kVC_A
dv/dt = g - kv/m
dv/dt = g(1 - v/v_L); v(0) = 0
dv/dt = g(1 - v²/v_t²)
dv_x/dt = 0; dv_y/dt = -g
dx/dt = Q_ec_e - Q_sc_s
dx/dt = ax - bxy; dy/dt = -cy + dxy
dx/dt = kx(n + 1 - x); x(0) = 1
dx/dt = q_ec_e - q_sx/V; x(0) = x0
dx/dt = αx - βxy; dy/dt = δxy - γy
dy/dt = kty; y(0) = 1
i = (E/R)(1 - e^(-Rt/L))
i_C = C dv_C/dt; v_L = L di_L/dt
kAT'' = hP(T - T_a)
ln(T - T_a) = -kt + C
m d^2x/dt^2 + b dx/dt + kx = 0
m dv/dt = -mg - v_e dm/dt
m dv/dt = -v_e dm/dt
m dv/dt = F - μmg
m dv/dt = mg - kv
m dv/dt = mg - kv, v(0) = v0
m dv/dt = mg sen(α) - μmg cos(α) - kv
m dv_x/dt = -bv_x; m dv_y/dt = -mg - bv_y
m dv_z/dt = mg - F_r
m d²x/dt² = -kx
m d²x/dt² = -kx - β dx/dt + f(t)
m' = -km
m1x1'' = -k1x1 + k2(x2 - x1); m2x2'' = -k2(x2 - x1)
mL²θ'' + mgLθ = 0
mLθ'' = -mg sen θ
mc dT/dt = -hA(T - T_a)
mcT' = -UA(T - T_e)
mc_p dT/dt = hA(T_a - T)
ml d²θ/dt² + mg sen θ = 0
ml²θ'' + cθ' + mgl sen θ = 0
mr'' = -GM_Tm/r^2
mr^2 + cr + k = 0
mu'' + γu' + ku = F0 cos ωt
mv dv/dr = -GMm/r^2
mv dv/dx = -kx
mv' = mg - bv; v(0) = 0
mv' = mg - kv
mv_x' = -kv_x; mv_y' = -mg - kv_y
mx'' + bx' + kx = 0, x(0) = A, x'(0) = 0
mx'' + bx' + kx = F0 sen(ωt)
mx'' + cx' + kx = F(t)
mx'' + cx' + kx = F0 cos(wt)
mx'' = -kx; x(0) = x0; x'(0) = 0
mx'' = 0; my'' = -mg
mx1'' = -2kx1 + kx2; mx2'' = kx1 - 2kx2
mx_A'' = -kx_A + k(x_B - x_A)
my'' + cy' + ky = 0
my'' + ρgSy = 0; y(0) = h
my'' = -ρgAy
q = CE(1 - e^(-t/(RC)))
r'' = -GM/r²
u_(tt) = c²u_(xx)
u_t = ku_(xx); u(0,t) = 0; u(L,t) = 0
v = mg/k + (v0 - mg/k)e^(-kt/m)
v = v_t(1 - e^(-gt/v_t))
v dv/dx = -GM/x²
v_L + v_R = E
x = Ae^(-bt/(2m)) cos(wt + φ)
x' = ax - bxy; y' = dxy - cy
x'' + 2βx' + w0^2x = (F0/m) cos(wt)
x'' + 2γx' + ω0²x = 0
x'' + 2ζω_nx' + ω_n²x = 0
x'' = 0, y'' = -g, x'(0) = v_(0x), y'(0) = v_(0y)
x(t) = A cos(ωt) + B sen(ωt)
xy'' + (c - x)y' - ay = 0
xyy' = x² + y²
x²y'' + xy' + (x² - n²)y = 0
y = y_h + y_p
y' + ay = be^(-cx)
y' = ax + by + c
y' = axy
y' = ay - by^2
y' = ay - by^2; y(0) = y0
y' = ky, y(0) = y0
y'' + k²y = A sen(kx)
y'' - 2ay' + a²y = e^(ax), y(0) = 0, y'(0) = 1
y_p = Axe^(ax)
y_p' = 2Ax + B; y_p'' = 2A
yy' + x = 0; y(0) = a
yy' = x
πr²h' = -kh
ρA ∂²y/∂t² + EI ∂⁴y/∂x⁴ = 0
ρALx'' = -2ρgAx
ρVc_p dT/dt = -hA_s(T - T_f)
dT/dt = kA(T_a - T)
V dC_A/dt = FC_(A0) - FC_A - kC_AV
dk/dt = sy - (n + δ)k
dQ/dt = rC - rQ/V
RCV' + V = E
dV/dt = kA
τ dy/dt + y = Ku
RC v_C' + v_C = E; v_C(0) = 0
RCv_C' + v_C = E; v_C(0) = 0
EIy'''' = w; y(0) = 0; y'(0) = 0; y''(0) = M; y'''(0) = V
RC v_C' + v_C = V; v_C(0) = 0
RC v_C' + v_C = 10; v_C(0) = 0
EIy'' = R_Ax - wx²/2; y(0) = 0; y(L) = 0
EIy'' + Py = -Pe
kA dT/dx = -q
kA dT/dx = -Q
dP/dh = -Pg/(RT)
dP/dh = -PMg/(RT)
dE/dt = βSI - σE; dI/dt = σE - γI
dE/dt = βSI - σE
my'' = -mg - ky'
RC dv/dt + v = V_i
C dV/dt = -g_L(V - E_L) + I
dN_A/dt = -λ_AN_A
dN_B/dt = λ_AN_A - λ_BN_B
dN_A/dt = -λ_AN_A; dN_B/dt = λ_AN_A - λ_BN_B
dB/dt = λ_AA - λ_BB
dm/dt = ρAv
dV/dt = Av
dL/dt = -kL
dO/dt = -kL
dV_C/dt = i_C/C
RCV_o' + V_o = V_i
Mx'' + Bx' + Kx = F
Jω' + Bω = K_tI
Jθ'' + Bθ' = K_tI
dA/dt = -λA
dA/dt = -λA; A(0) = A0
dx/dt = v_x
dx/dt = v_x; dy/dt = v_y
dB/dt = -λB
dB/dt = aB - b
dR/dt = aR - bRF; dF/dt = -cF + dRF
dR/dt = aR - bRF
dn/dt = λn
`
