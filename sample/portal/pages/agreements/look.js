// The app asks for the page in its own mode: 0 is dark.
const dark = new URLSearchParams(location.search).get("themeModel") === "0";
document.write(`<style>body { margin: 24px; font: 15px/1.8 sans-serif;
    color: ${dark ? "#ebd9cb" : "#333333"}; background: ${dark ? "#141414" : "#f7f5f1"} }</style>`);
