/** Stands in for the stylesheets of Vant's parts. */
export {}
