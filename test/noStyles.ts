/** Replaces the stylesheets of Vant's components in tests. */
export {}
