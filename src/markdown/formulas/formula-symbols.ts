/** The records have no prototype, or "\constructor" would be found as a command. */
const readPairs = (pairs: string): Record<string, string> =>
  Object.assign(
    Object.create(null),
    Object.fromEntries(
      pairs
        .trim()
        .split(/\s+/)
        .map((pair) => pair.split(":")),
    ),
  );

/** Commands that stand for one character. */
export const SYMBOLS = readPairs(`
  alpha:α beta:β gamma:γ delta:δ epsilon:ε varepsilon:ε zeta:ζ eta:η theta:θ vartheta:ϑ iota:ι kappa:κ lambda:λ
  mu:μ nu:ν xi:ξ pi:π varpi:ϖ rho:ρ varrho:ϱ sigma:σ varsigma:ς tau:τ upsilon:υ phi:φ varphi:φ chi:χ psi:ψ omega:ω
  Gamma:Γ Delta:Δ Theta:Θ Lambda:Λ Xi:Ξ Pi:Π Sigma:Σ Upsilon:Υ Phi:Φ Psi:Ψ Omega:Ω
  times:× cdot:· div:÷ pm:± mp:∓ ast:∗ star:⋆ circ:∘ bullet:• oplus:⊕ ominus:⊖ otimes:⊗ odot:⊙ bmod:mod
  le:≤ leq:≤ ge:≥ geq:≥ ne:≠ neq:≠ approx:≈ equiv:≡ sim:∼ simeq:≃ cong:≅ propto:∝ ll:≪ gg:≫ lt:< gt:>
  in:∈ notin:∉ ni:∋ subset:⊂ subseteq:⊆ supset:⊃ supseteq:⊇ cup:∪ cap:∩ setminus:∖ emptyset:∅ varnothing:∅
  forall:∀ exists:∃ nexists:∄ neg:¬ lnot:¬ land:∧ wedge:∧ lor:∨ vee:∨ therefore:∴ because:∵ vdash:⊢ models:⊨ top:⊤
  bot:⊥
  to:→ rightarrow:→ leftarrow:← leftrightarrow:↔ Rightarrow:⇒ implies:⇒ Leftarrow:⇐ Leftrightarrow:⇔ iff:⇔
  uparrow:↑ downarrow:↓ mapsto:↦ longrightarrow:⟶ longleftarrow:⟵ Longrightarrow:⟹ rightleftharpoons:⇌
  hookrightarrow:↪
  sum:∑ prod:∏ int:∫ iint:∬ iiint:∭ oint:∮ partial:∂ nabla:∇ infty:∞ prime:′ angle:∠ perp:⊥ parallel:∥ mid:∣
  ldots:… dots:… cdots:⋯ vdots:⋮ ddots:⋱ degree:° hbar:ℏ ell:ℓ Re:ℜ Im:ℑ aleph:ℵ dagger:† square:□ triangle:△
  langle:⟨ rangle:⟩ lfloor:⌊ rfloor:⌋ lceil:⌈ rceil:⌉ lbrace:{ rbrace:} vert:| Vert:‖ lvert:| rvert:| lVert:‖ rVert:‖
  backslash:\\ checkmark:✓
`);

export const BLACKBOARD = readPairs("C:ℂ H:ℍ N:ℕ P:ℙ Q:ℚ R:ℝ Z:ℤ E:𝔼");

/** Combining marks, which are written after their character. */
export const ACCENTS = readPairs(
  "hat:\u0302 widehat:\u0302 bar:\u0304 overline:\u0305 vec:\u20d7 dot:\u0307 ddot:\u0308 tilde:\u0303 widetilde:\u0303",
);

const SUPERSCRIPTS = readPairs(`
  0:⁰ 1:¹ 2:² 3:³ 4:⁴ 5:⁵ 6:⁶ 7:⁷ 8:⁸ 9:⁹ +:⁺ -:⁻ −:⁻ =:⁼ (:⁽ ):⁾ a:ᵃ b:ᵇ c:ᶜ d:ᵈ e:ᵉ f:ᶠ g:ᵍ h:ʰ i:ⁱ j:ʲ k:ᵏ l:ˡ m:ᵐ n:ⁿ
  o:ᵒ p:ᵖ r:ʳ s:ˢ t:ᵗ u:ᵘ v:ᵛ w:ʷ x:ˣ y:ʸ z:ᶻ T:ᵀ ⊤:ᵀ ′:′ ∘:° °:° *:* ∗:* †:†
`);

const SUBSCRIPTS = readPairs(`
  0:₀ 1:₁ 2:₂ 3:₃ 4:₄ 5:₅ 6:₆ 7:₇ 8:₈ 9:₉ +:₊ -:₋ −:₋ =:₌ (:₍ ):₎ a:ₐ e:ₑ h:ₕ i:ᵢ j:ⱼ k:ₖ l:ₗ m:ₘ n:ₙ o:ₒ p:ₚ r:ᵣ s:ₛ
  t:ₜ u:ᵤ v:ᵥ x:ₓ
`);

function mapCharacters(text: string, table: Record<string, string>): string | null {
  let result = "";
  for (const character of text) {
    const translated = table[character];
    if (!translated) return null;
    result += translated;
  }
  return result;
}

/** The text in superscript characters, or null if one of them has no such form. */
export const toSuperscript = (text: string): string | null => mapCharacters(text, SUPERSCRIPTS);

/** The text in subscript characters, or null if one of them has no such form. */
export const toSubscript = (text: string): string | null => mapCharacters(text, SUBSCRIPTS);
